import { expect, test } from 'vitest'
import { keepTyped } from './marks'

test.each([
  ['<b>茶</b>叶', '<b>茶</b>叶'],
  ['<span class="hit">茶</span>叶', '<span class="hit">茶</span>叶'],
  ['<Tom>', '&lt;Tom>'],
  ['I <3 U', 'I &lt;3 U'],
  ['<script>alert(1)</script>', '&lt;script>alert(1)&lt;/script>'],
  ['<b<img src=x onerror=alert(1)>', '&lt;b&lt;img src=x onerror=alert(1)>'],
])('%s is shown from %s', (text, html) => expect(keepTyped(text)).toBe(html))

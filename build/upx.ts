import type { Plugin } from 'postcss'

/** `12upx` in a style is 12/750 of the app's width. */
export const upx = (): Plugin => ({
  postcssPlugin: 'upx',
  Declaration(declaration) {
    if (declaration.value.includes('upx'))
      declaration.value = declaration.value.replace(/(-?\d*\.?\d+)upx\b/g, 'calc($1 * var(--upx))')
  },
})

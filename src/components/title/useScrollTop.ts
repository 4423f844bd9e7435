import { onBeforeUnmount, onMounted, ref } from 'vue'
import { usePage } from '@/components/page/usePage'

/** How far the page has been scrolled, in pixels. */
export function useScrollTop() {
  const { frame } = usePage()
  const scrollTop = ref(0)
  const read = ({ target }: Event) => {
    const element = target as HTMLElement
    if (element.parentElement === frame.value) scrollTop.value = element.scrollTop
  }
  // Scroll events do not rise from the page's body to its frame; on their way down they pass it.
  onMounted(() => frame.value?.addEventListener('scroll', read, { capture: true, passive: true }))
  onBeforeUnmount(() => frame.value?.removeEventListener('scroll', read, { capture: true }))
  return scrollTop
}

/** The nearest element around that scrolls. */
function scrollerOf(element: Element) {
  let around = element.parentElement
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) around = around.parentElement
  return around
}

/** Runs once the element's top is above `viewHeight`, be it in sight or scrolled past. Gives a way to stop waiting. */
export function whenScrolledTo(element: Element, viewHeight: number, run: () => void) {
  const root = scrollerOf(element)
  const bottom = root?.getBoundingClientRect().bottom ?? innerHeight
  const observer = new IntersectionObserver(
    (entries) => {
      if (!entries.some((entry) => entry.isIntersecting)) return
      observer.disconnect()
      run()
    },
    { root, rootMargin: `10000000px 10000px ${viewHeight - bottom}px` },
  )
  observer.observe(element)
  return () => observer.disconnect()
}

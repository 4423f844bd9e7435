/** The element around that scrolls; none where the window does, nor in what lies fixed over the page. */
function scrollerOf(element: Element) {
  for (let around = element.parentElement; around; around = around.parentElement) {
    const { overflowY, position } = getComputedStyle(around)
    if (/auto|scroll/.test(overflowY)) return around
    if (position === 'fixed') return null
  }
  return null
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

const waiting = new WeakMap<Element, () => void>()
/** One for each element that scrolls. */
const observers = new WeakMap<Element | Document, IntersectionObserver>()

function observe(scroller: Element | null) {
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target, rootBounds, boundingClientRect } of entries) {
        // The next pictures of a carousel are cut off, yet near.
        const { top, bottom } = boundingClientRect
        const beside = rootBounds && top < rootBounds.bottom && bottom > rootBounds.top
        if (!isIntersecting && !beside) continue
        observer.unobserve(target)
        waiting.get(target)?.()
      }
    },
    { root: scroller, rootMargin: '100%' },
  )
  observers.set(scroller ?? document, observer)
  return observer
}

/** Runs once less than a screen lies between the element and what is seen. Gives a way to stop waiting. */
export function whenNear(element: Element, run: () => void) {
  const scroller = scrollerOf(element)
  const observer = observers.get(scroller ?? document) ?? observe(scroller)
  waiting.set(element, run)
  observer.observe(element)
  return () => observer.unobserve(element)
}

/** Ends after so many milliseconds. */
export const wait = (milliseconds: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

/** Ends when what has just changed is painted; in a hidden window, when it is seen. */
export const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))

const trim = (n: number) => +n.toFixed(2)

export const circle = (x: number, y: number, r: number) =>
  `M${trim(x - r)} ${y}a${r} ${r} 0 1 0 ${2 * r} 0 ${r} ${r} 0 1 0 ${-2 * r} 0z`

/** A box with round corners. */
export function box(x: number, y: number, width: number, height: number, r: number) {
  const [w, h] = [trim(width - 2 * r), trim(height - 2 * r)]
  return `M${trim(x + r)} ${y}h${w}a${r} ${r} 0 0 1 ${r} ${r}v${h}a${r} ${r} 0 0 1-${r} ${r}h-${w}a${r} ${r} 0 0 1-${r}-${r}v-${h}a${r} ${r} 0 0 1 ${r}-${r}z`
}

/** Dots as wide as the line, or a little wider when `big`. */
export const dots = (...at: [x: number, y: number][]) => at.map(([x, y]) => `M${x} ${y}v.01`).join('')
export const bigDots = (...at: [x: number, y: number][]) =>
  at.map(([x, y]) => `M${trim(x - 0.35)} ${y}h.7m-.35-.35v.7`).join('')

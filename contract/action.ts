/** What a tap, a scanned code, a push or a command of the server does. */
export interface ActionEvent {
  actionType:
    | 'navigateTo'
    | 'redirectTo'
    | 'switchTab'
    | 'explorerTo'
    | 'browserTo'
    | 'tips'
    | 'jsGlobFunc'
    | 'jsPageFunc'
    | 'none'
  /** A route with its query, a web address, a text, or the name of a screen's method followed by "()". */
  actionContent: string
  skipOption?: Record<string, unknown>
}

/** An entry of a menu that the server makes. */
export interface MenuPage {
  menuPageId: string
  title: string
  menuTip?: string
  /** Names of the counters behind the badge, separated by commas. */
  menuNumName?: string
  showStyleType?: number
  /** The name of a drawing. */
  icon?: string
  /** For instance "38upx". */
  iconSize?: string
  iconColor?: string
  actionEvent?: ActionEvent
  children?: MenuPage[]
}

/** A named counter behind a badge. */
export interface BusinessCount {
  type: string
  num: number
}

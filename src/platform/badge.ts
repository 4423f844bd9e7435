/** The number on the app's icon, where the phone shows one; 0 takes it away. */
export const setBadge = (num: number) => void navigator.setAppBadge?.(num).catch(() => {})

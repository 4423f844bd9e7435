import { isToday } from '@rules/dates'
import { shallowRef } from 'vue'

/** A moment of this day, for labels such as "昨天": the app may stay open past midnight. */
export const today = shallowRef(new Date())

const look = () => void (isToday(today.value) || (today.value = new Date()))
setInterval(look, 60_000)
document.addEventListener('visibilitychange', look)

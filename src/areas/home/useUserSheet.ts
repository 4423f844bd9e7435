import { shallowRef } from 'vue'
import type { OutsideUser } from '@contract/login'

/** Asks which user signs in. The page draws a `UserSheet` while there are `users` to choose from. */
export function useUserSheet() {
  const users = shallowRef<OutsideUser[]>()
  let answer: (user?: OutsideUser) => void
  return {
    users,
    chooseUser(offered: OutsideUser[]) {
      users.value = offered
      return new Promise<OutsideUser | undefined>((resolve) => (answer = resolve))
    },
    choose(user?: OutsideUser) {
      users.value = undefined
      answer(user)
    },
  }
}

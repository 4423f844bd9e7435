import { final } from '@contract/calls'

export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number,
    readonly data: unknown,
  ) {
    super(message)
  }
}

/** To be thrown: the person is shown `msg`. */
export const refuse = (msg: string, code = 0, data: unknown = null) => new Refusal(msg, code, data)

export const noRight = () => refuse('您没有该操作权限', final)

export const signedOut = () => refuse('登录已失效', -401)

import { $http } from './http'

/** A request that never fails: without an answer it gives a reply with code -1. For look-ups that a screen can do without. */
export const httpAsync = (options: Parameters<typeof $http.request>[0]) =>
  $http.request(options).catch(() => ({ data: { code: -1, msg: '网络请求失败', data: undefined } }))

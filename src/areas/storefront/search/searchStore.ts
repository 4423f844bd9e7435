import { storage } from '@/platform/storage'
import { read } from '@/shell/http'
import type { SearchType } from './kinds'

const most = 10
const historyKey = (type: SearchType) => `search_history_${type}` as const
const hotKey = (type: SearchType) => `search_hot_${type}` as const
const wordsAt = (key: string) => storage.get<string[]>(key) || []

/** What the person has searched for lately, and what many look for, by what is searched. */
export const searchStore = {
  /** Puts a word at the front. Of a long one, only the beginning. */
  saveSearchHistory(type: SearchType, word: string) {
    if (!word) return
    const kept = word.length > most ? word.slice(0, most - 1) : word
    const others = searchStore.getSearchHistory(type).filter((other) => other !== kept)
    storage.set(historyKey(type), [kept, ...others].slice(0, most))
  },
  getSearchHistory: (type: SearchType) => wordsAt(historyKey(type)),
  clearSearchHistory: (type: SearchType) => storage.remove(historyKey(type)),

  getHotSearch: (type: SearchType) => wordsAt(hotKey(type)),
  /** Asks the server for the hot words of all kinds. */
  async syncHotSearch() {
    const { goodsHot, shopHot, supplyHot, orgInfoHot } = await read('search/getHotSearchTotal', {})
    storage.set(hotKey('goods'), goodsHot)
    storage.set(hotKey('shop'), shopHot)
    storage.set(hotKey('supply'), supplyHot)
    storage.set(hotKey('org'), orgInfoHot)
  },
}

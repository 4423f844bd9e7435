import type { BizRelation, UserProfile } from '@contract/im'
import { read } from '@/shell/http'
import { questions } from '@/shell/session'
import { useChatData } from '@/store/chatData'
import { openChat } from './openChat'
import { opened, table } from './database/table'
import { $timDb } from './database/timDb'
import { $timUtil } from './timUtil'

const profiles = table<{ content: UserProfile }>('user_profile', {
  imUserId: 'key',
  accountType: 'integer',
  accountNo: 'text',
  content: 'json',
  lastUpdateTime: 'integer',
})

const relations = table<{ content: BizRelation }>('biz_relation', {
  myImUserId: 'key',
  targetImUserId: 'key',
  myIdentityType: 'integer',
  myIdentityCode: 'text',
  targetIdentityType: 'integer',
  targetIdentityCode: 'text',
  content: 'json',
  lastUpdateTime: 'integer',
})

const initBizDataDb = () => opened('biz_data', [...profiles.create, ...relations.create])

/** As many as are asked for at once: others wait for the server meanwhile. */
const atOnce = 200

/** What the server says of some ids, or nothing. */
async function ask<Entry>(ids: string[], call: (some: string[]) => Promise<Entry[]>) {
  const found: Entry[] = []
  try {
    for (let start = 0; start < ids.length; start += atOnce)
      found.push(...(await call(ids.slice(start, start + atOnce))))
  } catch (error) {
    console.warn('profiles or relations cannot be asked for', error)
  }
  return found
}

const asked = questions()

/** To ask later of each id: has nothing newer been asked about it? */
function begin(about: string, ids: string[]) {
  const begun = new Map(ids.map((id) => [id, asked.begin(`${about} ${id}`)]))
  return (id: string) => !!begun.get(id)?.()
}

/** Keeps with the conversations what they show of people now, so that the next start shows it too. */
function keepShown(peers: string[]) {
  const known = new Set(peers)
  for (const { userId: own, tim } of useChatData().timList) {
    const shown = tim.conversationList.filter(({ userProfile }) => known.has(userProfile.userID))
    if (shown.length) void $timDb.updateConversationPeers(own, shown)
  }
}

/** Asks the server who stands behind IM user ids, and keeps it; `toStore` shows it at once. */
async function syncUserProfile(imUserIds: string[], toStore = false) {
  if (!imUserIds.length) return []
  const isNewest = begin('profile', imUserIds)
  const found = await ask(imUserIds, (some) => read('chat/im/getUserProfile', { imUserIds: some }))
  const newest = found.filter(({ imUserId }) => isNewest(imUserId))
  await profiles.write(
    initBizDataDb(),
    newest.map((content) => ({ ...content, content, lastUpdateTime: Date.now() })),
  )
  if (!toStore) return found
  for (const profile of newest) {
    useChatData().updateConversationListProfile(profile)
    useChatData().updateCurrentProfile(profile)
  }
  keepShown(imUserIds)
  return found
}

/** Asks the server what others are to an identity, and keeps it; `toStore` shows it at once. */
async function syncBizRelation(myImUserId: string, targetImUserIds: string[], toStore = false) {
  if (!targetImUserIds.length) return []
  const isNewest = begin(myImUserId, targetImUserIds)
  const found = await ask(targetImUserIds, (some) =>
    read('relation/getUserBizRelation', { myImUserId, targetImUserIds: some }),
  )
  const newest = found.filter(({ targetIdentityInfo }) => isNewest(targetIdentityInfo.imUserId))
  await relations.write(
    initBizDataDb(),
    newest.map((content) => {
      const { myIdentityInfo: mine, targetIdentityInfo: target } = content
      return {
        myImUserId,
        targetImUserId: target.imUserId,
        myIdentityType: mine.identityType,
        myIdentityCode: mine.identityCode,
        targetIdentityType: target.identityType,
        targetIdentityCode: target.identityCode,
        content,
        lastUpdateTime: Date.now(),
      }
    }),
  )
  if (!toStore) return found
  for (const relation of newest) {
    useChatData().updateConversationBizRelation(relation)
    if (openChat.is(myImUserId, relation.targetIdentityInfo.imUserId))
      useChatData().updateBizRelation(relation)
  }
  keepShown(targetImUserIds)
  return found
}

/** By id, what the phone knows, however old. The server is asked for the others only. */
async function known<Entry>(
  ids: string[],
  rows: { content: Entry }[] | null,
  idOf: (entry: Entry) => string,
  fetch: (missing: string[]) => Promise<Entry[]>,
) {
  const found = new Map((rows ?? []).map(({ content }) => [idOf(content), content]))
  for (const entry of await fetch(ids.filter((id) => !found.has(id)))) found.set(idOf(entry), entry)
  return found
}

const among = 'in (select value from json_each(?))'

async function getProfiles(imUserIds: string[]) {
  const rows = await profiles.find(initBizDataDb(), `where imUserId ${among}`, [JSON.stringify(imUserIds)])
  return known(imUserIds, rows, ({ imUserId }) => imUserId, syncUserProfile)
}

async function getRelations(own: string, peers: string[]) {
  const condition = `where myImUserId = ? and targetImUserId ${among}`
  const rows = await relations.find(initBizDataDb(), condition, [own, JSON.stringify(peers)])
  return known(
    peers,
    rows,
    ({ targetIdentityInfo }) => targetIdentityInfo.imUserId,
    (missing) => syncBizRelation(own, missing),
  )
}

/** Who others are, and what they are to the person's identities: kept on the phone, refreshed from the server. */
export const $bizInfo = {
  initBizDataDb,
  syncUserProfile,
  syncBizRelation,
  getProfiles,
  getRelations,

  getUserLocalProfile: async (imUserId: string) => (await getProfiles([imUserId])).get(imUserId) ?? null,
  /** Asks the server, and shows what it says wherever the profiles are shown. */
  getUserProfileLast: (imUserIds: string[]) => syncUserProfile(imUserIds, true),
  getBizRelation: async (own: string, peer: string): Promise<Partial<BizRelation>> =>
    (await getRelations(own, [peer])).get(peer) ?? $timUtil.getBizRelationDefault(),
}

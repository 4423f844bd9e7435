import { outdated, type Seen } from '@contract/calls'
import { isSame, merge, type NameOf } from '@rules/merge'
import { computed, nextTick, ref, shallowRef, watch, type Ref } from 'vue'
import type { RecordSource } from '@/components/page/useRecord'
import { hadNoAnswer, isRefusal } from '@/shell/post'
import { useLeaveQuestion } from './useLeaveQuestion'
import { refuse, useSendAndClose } from './useSend'

const copyOf = <Form>(form: Form): Form => JSON.parse(JSON.stringify(form))
/** What is typed counts without the blanks around it. */
const trimmed = <Form>(form: Form): Form =>
  JSON.parse(JSON.stringify(form), (_, value) => (typeof value === 'string' ? value.trim() : value))
/** What others have done to a field, as far as it can be told in a few words. */
function inWords(value: unknown) {
  if (value === '') return '已被清空'
  if (typeof value === 'object' || /^\/files\//.test(String(value))) return '已被修改'
  return `已被改为“${String(value).replace(/^(.{40}).+/s, '$1…')}”`
}

/** A record whose sign says which of its states the person has seen. */
export type SignedSource = Pick<RecordSource<Partial<Seen>>, 'record' | 'reloadData'>

const isOutdated = (error: unknown) => isRefusal(error) && error.code === outdated
const unlessLost = (error: unknown) => {
  if (hadNoAnswer(error)) throw error
}
/** Where the server refuses because others were faster, their changes go along the second time. */
async function withTheirs(source: SignedSource | undefined, ask: () => Promise<unknown>) {
  try {
    await ask()
  } catch (error) {
    if (!source || !isOutdated(error)) throw error
    await source.reloadData()
    // A dialog has the record from its page, which hands it on with the next tick.
    await nextTick()
    await ask()
  }
}

/**
 * What a person fills in about something that others change meanwhile. The fields of a page write to `draft`; those that the
 * person has not touched follow `now`.
 */
function useDraft<Form extends object>(now: () => Form | undefined, nameOf: NameOf) {
  /** Empty until there is something. */
  const draft = ref({}) as Ref<Form>
  let found: Form | undefined
  const clashes = new Map<string, string>()
  function follow(form: Form | undefined) {
    if (!form) return
    const merged = merge(draft.value, found, form, nameOf, (name, value) => clashes.set(name, inWords(value)))
    draft.value = copyOf(merged as Form)
    found = form
  }
  watch(now, follow, { immediate: true, flush: 'sync' })

  /**
   * Gives what was typed, to be sent. Where others have changed the same field, it refuses once and says what it is by now:
   * what was typed stays.
   */
  function take() {
    const told = [...clashes].map(([name, value]) => name + value).join('，')
    clashes.clear()
    if (told) throw refuse(`${told}。您填写的还在，请核对后再提交`)
    // The fields show what is sent: a blank that stays would count as a change that is not.
    draft.value = trimmed(draft.value)
    return copyOf(draft.value)
  }
  /** Takes a form for what the record holds; gives what counted as that before. */
  function settle(form: Form) {
    const before = found!
    found = form
    clashes.clear()
    return before
  }
  return { draft, isChanged: () => !!found && !isSame(draft.value, found), take, settle }
}

/** For a dialog or sheet, which begins anew each time that it opens, and closes once it is sent. */
export function useDialogDraft<Form extends object>(
  shown: Ref<boolean>,
  now: () => Form,
  nameOf: NameOf,
  send: (form: Form) => Promise<unknown>,
  source?: SignedSource,
) {
  const { draft, take, settle } = useDraft(() => (shown.value ? now() : undefined), nameOf)
  // What was left in it doesn't count as typed the next time.
  watch(shown, (isShown) => isShown || settle(draft.value))
  return { draft, ...useSendAndClose(shown, () => withTheirs(source, async () => send(take()))) }
}

/** For a page about one record, which sends the form by `save`, and asks before Back drops what was not sent. */
export function useRecordDraft<Entry extends Partial<Seen>, Form extends object>(
  source: RecordSource<Entry>,
  formOf: (entry: Entry) => Form,
  nameOf: NameOf,
  /** What the form misses, or what is wrong with it. */
  faultOf: (form: Form) => string | undefined = () => undefined,
) {
  const { record, failure } = source
  /** What was sent and has no answer. The record may hold it by now: until that is known, the form follows no newer one. */
  const pending = shallowRef<Form[]>([])
  const followed = computed<Entry | undefined>((before) => (pending.value.length ? before : record.value))
  const { draft, isChanged, take, settle } = useDraft(() => followed.value && formOf(followed.value), nameOf)
  useLeaveQuestion(() => !failure.value && isChanged())

  /** `send` is given the form, and the record of which it is made, whose sign goes along. */
  async function save(send: (form: Form, entry: Entry) => Promise<unknown>) {
    const fault = faultOf(trimmed(draft.value))
    if (fault) throw refuse(fault)
    const ask = (form: Form) => send(form, followed.value!)
    await withTheirs(source, async () => {
      const form = take()
      const former = pending.value
      pending.value = [...former, form]
      // What is on its way counts as saved: Back asks nothing.
      const before = settle(form)
      try {
        await ask(form)
        pending.value = []
      } catch (error) {
        settle(before)
        if (hadNoAnswer(error)) throw error
        // Others have changed the record, or a form from before has: asked again, that changes nothing, and only tells.
        if (isOutdated(error)) for (const one of former) await ask(one).then(() => settle(one), unlessLost)
        pending.value = isOutdated(error) ? [] : former
        throw error
      }
    })
  }
  return { draft, save }
}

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

/** The record has changed since the person has seen it. */
const isOutdated = (error: unknown) => isRefusal(error) && error.code === outdated
/** For the `catch` of a change: why it was refused. Without an answer nobody knows, so that fails. */
const refusalOf = (error: unknown) => {
  if (hadNoAnswer(error)) throw error
  return error
}

/**
 * What a person fills in about something that others change meanwhile. The fields of a page write to `draft`; those that the
 * person has not touched follow `now`.
 */
function useDraft<Form extends object>(now: () => Form | undefined, nameOf: NameOf, source?: SignedSource) {
  /** Empty until there is something. */
  const draft = ref({}) as Ref<Form>
  let found: Form | undefined
  let sent: Form | undefined
  const clashes = new Map<string, string>()
  function follow(form: Form | undefined) {
    if (!form) return
    const merged = merge(draft.value, found, form, nameOf, (name, value) => {
      // What the person has sent is no change by others, also where its answer was lost.
      if (!isSame(form, sent)) clashes.set(name, inWords(value))
    })
    draft.value = copyOf(merged as Form)
    found = form
  }
  watch(now, follow, { immediate: true, flush: 'sync' })

  /**
   * Gives `send` what was typed. Where others have changed the same field, it refuses once and says what it is by now: what
   * was typed stays. Where the server refuses because others were faster, their changes go along the second time.
   */
  async function save(send: (form: Form) => Promise<unknown>, isFirst = true) {
    const told = [...clashes].map(([name, value]) => name + value).join('，')
    clashes.clear()
    if (told) throw refuse(`${told}。您填写的还在，请核对后再提交`)
    // The fields show what is sent: a blank that stays would count as a change that is not.
    draft.value = trimmed(draft.value)
    sent = copyOf(draft.value)
    try {
      await send(sent)
    } catch (error) {
      if (!source || !isFirst || !isOutdated(error)) throw error
      await source.reloadData()
      // A dialog has the record from its page, which hands it on with the next tick.
      await nextTick()
      await save(send, false)
    }
  }
  /** The record holds this form by now, or what was typed is dropped. */
  function settle(form: Form) {
    found = form
    clashes.clear()
  }
  return { draft, isChanged: () => !!found && !isSame(draft.value, found), save, settle }
}

/** For a dialog or sheet, which begins anew each time that it opens, and closes once it is sent. */
export function useDialogDraft<Form extends object>(
  shown: Ref<boolean>,
  now: () => Form,
  nameOf: NameOf,
  send: (form: Form) => Promise<unknown>,
  source?: SignedSource,
) {
  const { draft, save, settle } = useDraft(() => (shown.value ? now() : undefined), nameOf, source)
  // What was left in it doesn't count as typed the next time.
  watch(shown, (isShown) => isShown || settle(draft.value))
  return { draft, ...useSendAndClose(shown, () => save(send)) }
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
  /** What was sent and has no answer. The record may hold it: until that is known, the form follows no newer one. */
  const unanswered = shallowRef<Form[]>([])
  const followed = computed<Entry | undefined>((before) => (unanswered.value.length ? before : record.value))
  const current = () => followed.value && formOf(followed.value)
  const { draft, isChanged, settle, save: saveDraft } = useDraft(current, nameOf, source)
  let isSaving = false
  useLeaveQuestion(() => !failure.value && !isSaving && isChanged())

  /** `send` is given the form, and the record of which it is made, whose sign goes along. */
  async function save(send: (form: Form, entry: Entry) => Promise<unknown>) {
    const fault = faultOf(trimmed(draft.value))
    if (fault) throw refuse(fault)
    const ask = (form: Form) => send(form, followed.value!).then(() => settle(form), refusalOf)
    isSaving = true
    await saveDraft(async (form) => {
      const former = unanswered.value
      unanswered.value = [...former, form]
      const refusal = await ask(form)
      // An earlier save without an answer may be what has changed the record: only then does the server agree to it now.
      if (isOutdated(refusal)) for (const one of former) await ask(one)
      unanswered.value = []
      if (refusal) throw refusal
    }).finally(() => (isSaving = false))
  }
  return { draft, save }
}

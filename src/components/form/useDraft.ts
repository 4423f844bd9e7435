import type { Seen } from '@contract/calls'
import { isSame, merge, type NameOf } from '@rules/merge'
import { ref, watch, type Ref } from 'vue'
import type { RecordSource } from '@/components/page/useRecord'
import { isRefusal } from '@/shell/post'
import { useLeaveQuestion } from './useLeaveQuestion'
import { refuse, useSendAndClose } from './useSend'

const copyOf = <Form>(form: Form): Form => JSON.parse(JSON.stringify(form))
/** What others have done to a field, as far as it can be told in a few words. */
function inWords(value: unknown) {
  if (value === '') return '已被清空'
  if (typeof value === 'object' || /^\/files\//.test(String(value))) return '已被修改'
  return `已被改为“${String(value).replace(/^(.{40}).+/s, '$1…')}”`
}

/**
 * What a person fills in about something that others change meanwhile. The fields of a page write to `draft`; those that the
 * person has not touched follow `now`. Where others have changed the same field, `check` refuses once and says what it is
 * by now: what was typed stays.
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

  return {
    draft,
    isChanged: () => !!found && !isSame(draft.value, found),
    check() {
      const told = [...clashes].map(([name, value]) => name + value).join('，')
      clashes.clear()
      if (told) throw refuse(`${told}。您填写的还在，请核对后再提交`)
    },
    /** Others have by now what was typed, or nobody wants it any more: from here on the fields follow again. */
    settle(form: Form) {
      found = form
      clashes.clear()
    },
  }
}

/** For a dialog or sheet, which begins anew each time that it opens, and closes once `save` is done. */
export function useDialogDraft<Form extends object>(
  shown: Ref<boolean>,
  now: () => Form,
  nameOf: NameOf,
  save: (form: Form) => Promise<unknown>,
) {
  const { draft, check, settle } = useDraft(now, nameOf)
  watch(shown, (isShown) => {
    if (!isShown) return
    draft.value = copyOf(now())
    settle(now())
  })
  const sending = useSendAndClose(shown, async () => {
    check()
    await save(draft.value)
  })
  return { draft, ...sending }
}

/** For a page about one record, which sends the form by `save`, and asks before Back drops what was not sent. */
export function useRecordDraft<Entry extends Partial<Seen>, Form extends object>(
  { record, reloadData }: RecordSource<Entry>,
  formOf: (entry: Entry) => Form,
  nameOf: NameOf,
) {
  const { draft, isChanged, check, settle } = useDraft(() => record.value && formOf(record.value), nameOf)
  useLeaveQuestion(isChanged)

  /** `send` is given the form, and the record of which it is made, whose sign goes along; again where others were faster. */
  async function save(send: (form: Form, entry: Entry) => Promise<unknown>): Promise<void> {
    check()
    const typed = copyOf(draft.value)
    const { seen } = record.value!
    try {
      await send(typed, record.value!)
    } catch (failure) {
      if (!isRefusal(failure)) throw failure
      await reloadData()
      if (record.value!.seen === seen) throw failure
      // What they have changed is in the form by now.
      return save(send)
    }
    settle(typed)
  }
  return { draft, save }
}

import { isSame, merge } from '@rules/merge'
import { ref, watch, type Ref } from 'vue'
import type { RecordSource } from '@/components/page/useRecord'
import { CallFailure } from '@/shell/post'
import { refuse } from './useSend'

/** What people call a field, or one within another; nothing for one that only goes with its neighbour, as an id. */
type NameOf = (...path: string[]) => string | undefined

const copyOf = <Form>(form: Form): Form => JSON.parse(JSON.stringify(form))
/** What can be told in a few words: the beginning of a text, nothing of pictures and lists. */
const inWords = (value: unknown) =>
  typeof value === 'object' || /^\/files\//.test(String(value))
    ? ''
    : `现在是“${String(value).replace(/^(.{40}).+/s, '$1…')}”`

/**
 * What a person fills in about something that others change meanwhile. The fields of a page write to `draft`; those that the
 * person has not touched follow `now`. Where others have changed the same field, `check` refuses once and says what it is
 * by now: what was typed stays.
 */
export function useDraft<Form extends object>(now: () => Form | undefined, nameOf: NameOf) {
  /** Empty until there is something. */
  const draft = ref({}) as Ref<Form>
  let found: Form | undefined
  const clashes = new Map<string, string>()
  function follow(form: Form | undefined) {
    if (!form) return
    const merged = merge(draft.value, found, form, (value, ...path) => {
      const name = nameOf(...path)
      if (name) clashes.set(name, inWords(value))
    })
    draft.value = copyOf(merged as Form)
    found = form
  }
  watch(now, follow, { immediate: true, flush: 'sync' })

  function check() {
    const told = [...clashes].map(([name, value]) => name + value).join('，')
    clashes.clear()
    if (told) throw refuse(`${told}，刚刚被改过。您填写的还在，请核对后再提交`)
  }
  /** Others have by now what was typed: from here on the fields follow again. */
  function sent(form: Form | undefined) {
    found = form
    clashes.clear()
  }
  function restart() {
    draft.value = copyOf(now()!)
    sent(now())
  }
  return { draft, check, sent, restart }
}

/** The same for a page about one record, which sends the form by `save`. */
export function useRecordDraft<Entry, Form extends object>(
  source: RecordSource<Entry>,
  formOf: (entry: Entry) => Form,
  nameOf: NameOf,
) {
  const now = () => source.record.value && formOf(source.record.value)
  const { draft, check, sent } = useDraft(now, nameOf)

  /** `send` is given the form, and the record of which it is made, whose sign goes along; again where others were faster. */
  async function save(send: (form: Form, entry: Entry) => Promise<unknown>): Promise<void> {
    check()
    const [before, typed] = [now(), copyOf(draft.value)]
    try {
      await send(typed, source.record.value!)
    } catch (failure) {
      if (!(failure instanceof CallFailure) || failure.code === undefined) throw failure
      await source.reloadData()
      if (isSame(before, now())) throw failure
      // What they have changed is in the form by now.
      return save(send)
    }
    sent(typed)
  }
  return { draft, save }
}

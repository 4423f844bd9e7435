import { withQuery } from '@rules/addresses'
import { computed, ref } from 'vue'
import { usePage } from '@/components/page/usePage'
import { useRecord } from '@/components/page/useRecord'
import { read } from '@/shell/http'

/** Where an organisation sends what a person orders: their usual address there, until another one is chosen. */
export function useKeptAddress(orgCode: string, userAccountNo: string) {
  const { expose, navigateTo } = usePage()
  const chosenId = ref('')
  const { record, reloadData } = useRecord(
    () =>
      read(
        'mgr/org/address/org-relation-address/getOrgRelationAddressUserDefault',
        { userAccountNo, orgRelationAddressId: chosenId.value },
        { orgCode },
      ),
    { eachShow: true },
  )
  /** None while the one that was chosen is still to come. */
  const address = computed(() => {
    const shown = record.value
    return shown && (!chosenId.value || shown.orgRelationAddressId === chosenId.value) ? shown : undefined
  })
  expose({
    changeAddress(id: string) {
      chosenId.value = id
      return reloadData()
    },
  })
  const choose = () =>
    navigateTo(
      withQuery('/pages/mgr/org/address/org-address/org-address-select', {
        orgCode,
        identyType: 1,
        identyCode: userAccountNo,
        orgRelationAddressId: address.value?.orgRelationAddressId ?? '',
      }),
    )
  return { address, choose }
}

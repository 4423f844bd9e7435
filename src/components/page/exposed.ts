import type { ContactsGroup } from '@contract/contacts'
import type { LogisticsCompany, ReceiverAddress } from '@contract/mall'
import type { OrgBank } from '@contract/organisation'
import type { ServiceScope } from '@contract/rights'
import type { FaceVerifyResult } from '../form/useFaceVerify'
import type { PaymentEnd } from '../order/usePayment'

/** What a page takes from the one that it has opened, which names the method in `backWith`. */
export interface Takers {
  init?(): unknown
  changeAddress?(orgRelationAddressId: string): unknown
  changeCategory?(categoryId: number): unknown
  changeOrgBank?(bank: OrgBank): unknown
  chooseAddress?(address?: ReceiverAddress): unknown
  chooseGroup?(group?: ContactsGroup): unknown
  chooseLogisticsCompany?(
    company: Pick<LogisticsCompany, 'logisticsCompanyId' | 'logisticsCompanyName'>,
  ): unknown
  chooseScope?(chosen: { permissionId: number; scope: ServiceScope }): unknown
  faceVerified?(result: FaceVerifyResult): unknown
  /** One, if any, or the codes of several. */
  finishChoose?(goods: object | null): unknown
  paymentEnded?(end: PaymentEnd): unknown
  sendGoodsCustomMessage?(goods: object): unknown
  sendOrderCustomMessage?(order: object): unknown
  sendQuickOrderCustomMessage?(order: object): unknown
  [takeCropped: `takeCropped ${string}`]: ((paths: string[]) => unknown) | undefined
}

/** All that other pages, and the phone, may call or read of a page by name. */
export interface Exposed extends Takers {
  title?: string
  reloadData?(): unknown
  downCallback?(): unknown
  scrollToMessage?(message: never): unknown
  openWxLogin?(): unknown
  openQqLogin?(): unknown
}

export type HandDown = <Name extends keyof Takers>(
  method: Name,
  ...value: Parameters<NonNullable<Takers[Name]>>
) => Promise<unknown>

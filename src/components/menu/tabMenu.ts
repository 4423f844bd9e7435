import type { AccountInfo } from '@contract/account'
import type { MenuPage } from '@contract/action'
import type { UserOrg } from '@contract/organisation'

export const homePage = '/pages/index/index'

const home: MenuPage = {
  menuPageId: 'home',
  title: 'Vemo',
  icon: '&#xe65f;',
  iconSize: '44upx',
  actionEvent: { actionType: 'switchTab', actionContent: homePage },
  menuNumName: '_chat_noRead_count,_message_noRead_count',
}

/** Whether an entry opens this page. */
export const leadsTo = ({ actionEvent }: MenuPage, path: string) =>
  actionEvent?.actionContent.split('?')[0] === path

/** The panel's entries for the personal identity. */
export const moreTools = ({ accountAppMenuPage = [] }: Partial<AccountInfo>) => [home, ...accountAppMenuPage]

/** The panel's entries for an employee. */
export const moreToolsOrg = ({ orgAppMenuPage }: Partial<UserOrg>) => [
  home,
  ...(orgAppMenuPage?.myOrgBizMenuPage ?? []),
]

import { outdated, type ApiReply } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { addGoods } from '../seed/goods'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

/** A form over a record that others change, too: how it is read, and how a text in it is saved. */
interface Form {
  see: () => Promise<{ data: { seen: string } }>
  save: (text: string, seen?: { seen: string }) => Promise<ApiReply>
}

async function forms(): Promise<Record<string, Form>> {
  const { orgCode, mainManager, employee } = newOrganisation()
  const as = { token: server.signIn(mainManager.phone), orgCode }
  const call = <P extends Path>(path: P, ask: Ask<P>) => server.call(path, ask, as)
  const ownCall = <P extends Path>(path: P, ask: Ask<P>) => server.call(path, ask, { token: as.token })
  const [tea] = addGoods(orgCode, [['明前龙井', '绿茶', 'goods-01', 9, 9, 5]], {})
  const { goodsCode } = tea!
  const seeGoods = () => call('mgr/shop/goods/getGoodsDetail', { goodsCode })
  const [sku] = (await seeGoods()).data.goodsSkus

  const freights = (await call('mgr/shop/open/getShopPostageList', {})).data

  const searches = 'serviceProvider/personalServiceProviderSort'
  await ownCall(`${searches}/saveOrgServiceUseSort`, { sortName: '干货' })
  const { orgServiceUseSortId } = (await ownCall(`${searches}/listOrgServiceUseSort`, {})).data[0]!
  const search = { orgServiceUseSortId }

  const { orgEmployeeNo } = employee
  const seeMember = () => call('emp/info/getBaseOrgEmployee', { orgEmployeeNo })
  const { seen: _, ...member } = (await seeMember()).data
  const logo = { logoType: 'normal' as const, logoPath: '' }

  const place = { mobilePhone: '13800000000', areaId: '330106008', address: '龙井路1号' }
  await call('mgr/org/address/org-address/addOrgAddress', { ...place, linkerName: '许静' })
  const { orgAddressId } = (await call('mgr/org/address/org-address/getOrgAddressList', {})).data[0]!
  await ownCall('receiver-address/saveReceiverAddress', { ...place, truename: '许静' })
  const { receiverAddressId } = (await ownCall('receiver-address/listReceiverAddress', {})).data[0]!
  const kinds = [{ skuName: '100克', minSellNum: 1, sellPrice: null, type: 'add' }]
  const quickForm = (quickGoodsName: string) => ({ quickGoodsName, quickGoodsSkuJson: JSON.stringify(kinds) })
  await call('mgr/quickTrade/quickGoods/saveQuickGoods', quickForm('普洱'))
  const listed = await call('mgr/quickTrade/quickGoods/listQuickGoods', { quickGoodsName: '', state: null })
  const { quickGoodsCode } = listed.data[0]!

  return {
    shop: {
      see: () => call('mgr/shop/getShopInfo', {}),
      save: (shopName, seen) =>
        call('mgr/shop/shop-setting/updateShopInfo', {
          shopName,
          shopIntro: '',
          areaId: '330106',
          address: '龙井路1号',
          logoType: 'normal',
          ...seen,
        }),
    },
    goods: {
      see: seeGoods,
      save: (goodsName, seen) =>
        call('mgr/shop/goods/updateGoodsBaseInfo', {
          goodsCode,
          goodsName,
          shopGoodsSortId: '',
          goodsService: '',
          goodsIntro: '',
          goodsCarouselImg: '[]',
          goodsDetailImg: '[]',
          ...seen,
        }),
    },
    kinds: {
      see: seeGoods,
      save: (text, seen) => {
        const kind = { ...sku, sellPrice: text.length, marketPrice: 99, imgState: 0, skuImgFileName: '' }
        const asked = { goodsCode, goodsSkus: JSON.stringify([kind]) }
        return call('mgr/shop/goods/updateGoodsSkuApp', { ...asked, ...seen })
      },
    },
    freight: {
      see: seeGoods,
      // Each time another one.
      save: (text, seen) => {
        const { postageTemplateId } = freights[text === '新名' ? 1 : 0]!
        return call('mgr/shop/goods/updateGoodsPostage', { goodsCode, postageTemplateId, ...seen })
      },
    },
    search: {
      see: () => ownCall(`${searches}/getSortDetail`, search),
      save: (sortName, seen) => ownCall(`${searches}/updateSort`, { ...search, sortName, ...seen }),
    },
    quickGoods: {
      see: () => call('mgr/quickTrade/quickGoods/getQuickGoodsDetail', { quickGoodsCode }),
      save: (name, seen) =>
        call('mgr/quickTrade/quickGoods/updateQuickGoods', { quickGoodsCode, ...quickForm(name), ...seen }),
    },
    member: {
      see: seeMember,
      save: (employeeName, seen) =>
        call('mgr/org/org-employee/updateEmployeeInfo', { ...member, ...logo, employeeName, ...seen }),
    },
    archive: {
      see: () => call('emp/info/getMyArchive', {}),
      save: (employeeName, seen) =>
        call('emp/info/updateMyEmpInfo', { mobilePhone: '', email: '', ...logo, employeeName, ...seen }),
    },
    orgAddress: {
      see: () => call('mgr/org/address/org-address/getOrgAddressDetail', { orgAddressId }),
      save: (linkerName, seen) =>
        call('mgr/org/address/org-address/updateOrgAddress', { orgAddressId, ...place, linkerName, ...seen }),
    },
    receiver: {
      see: () => ownCall('receiver-address/getReceiverAddress', { receiverAddressId }),
      save: (truename, seen) =>
        ownCall('receiver-address/updateReceiverAddress', { receiverAddressId, ...place, truename, ...seen }),
    },
  }
}

test('a form over what others have changed since is refused, one from an older phone is not', async () => {
  for (const [name, { see, save }] of Object.entries(await forms())) {
    const { seen } = (await see()).data
    const replies = [
      await save('新名', { seen }),
      await save('更新的名', { seen }),
      await save('旧手机填的名'),
      await save('再读后的名', { seen: (await see()).data.seen }),
    ]
    expect([name, ...replies.map(({ code }) => code)]).toEqual([name, 1, outdated, 1, 1])
    expect(replies[1]!.msg).toMatch('有变动')
  }
})

import { aid, cutOff, expect, leave, openPage, press, signIn, test } from '../harness'

const book = '/pages/mgr/org/service-manage/service-manage'

test('managers sort who serves their organisation, say who deals with them, and part from them', async ({
  page,
  top,
}) => {
  const { orgCode, subManager, employee } = await aid(page, 'newOrganisation')
  const [one, other] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  for (const { orgEmployeeNo } of [one.employee, other.employee])
    await aid(page, 'serve', { orgEmployeeNo, buyerNo: employee.orgEmployeeNo })
  await signIn(page, subManager.phone)
  await openPage(page, `${book}?orgCode=${orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })

  await button('新建分组').click()
  await top.getByPlaceholder('请输入分组名称').fill('货运')
  await button('确认').click()
  await button('货运(0)').click()
  await button('默认分组(2)').click()
  await press(page, button(one.orgName))
  await button('设置分组').click()
  await top.getByRole('radio', { name: '货运' }).click()
  await cutOff(page, 'org-service/moveToGroup', 2)
  await button('保存').click()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await button('保存').click()
  await expect(button('货运(1)')).toHaveAttribute('aria-expanded', 'true')
  await expect(button('默认分组(1)')).toBeVisible()

  await press(page, button(one.orgName))
  await button('设置对接人员').click()
  await expect(top.getByRole('checkbox', { name: '叶青' })).toBeChecked()
  await page.goBack()

  await button('全部服务商 (2)').click()
  await press(page, button(one.orgName))
  await button('删除').click()
  await button('确定').click()
  await expect(top.getByText('全部服务商(1)')).toBeVisible()
  await expect(button(other.orgName)).toBeVisible()
  await leave(page)
  await expect(button('货运(0)')).toBeVisible()
})

import type { BusinessAuth, LicenseOcrResult } from '@contract/organisation'
import type { UploadedFile } from '../../call'
import { collection } from '../../database'
import { refuse } from '../../refuse'

/** The business licence of a certified organisation. */
interface StoredBusinessAuth extends BusinessAuth {
  orgCode: string
}

export const businessAuths = collection<StoredBusinessAuth>('businessAuth', 'orgCode')

/**
 * Stands in for a text recognition service. It goes by the name of the photo: "杭州清风茶业有限公司 91330106MA2XXXXX1X.jpg"
 * holds name and code, "fail.jpg" no licence, and from all others the person types them off.
 */
export function readLicense(photos: readonly UploadedFile[]): LicenseOcrResult {
  const name = photos.find(({ field }) => field === 'licenseImg')?.name ?? 'fail'
  if (name.startsWith('fail')) throw refuse('图片中没有营业执照')
  const [, orgName = '', orgLicenseCode = ''] = /^(\S+) ([\dA-Z]{15,18})\b/.exec(name) ?? []
  return { orgName, orgLicenseCode, orgAddress: '' }
}

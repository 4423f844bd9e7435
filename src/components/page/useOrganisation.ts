import { useAppData } from '@/store/appData'
import { usePage } from './usePage'

/**
 * The organisation for which a page acts: the one that its address names, else that of the current identity. Without either
 * the server refuses what the page asks, and says what is missing.
 */
export const useOrganisation = () => usePage().query.orgCode || useAppData().orgCode

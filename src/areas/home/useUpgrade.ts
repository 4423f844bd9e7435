import type { AppVersion } from '@contract/app'
import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { usePage } from '@/components/page/usePage'
import { storage } from '@/platform/storage'
import { openBrowser, quit, restart } from '@/platform/system'
import { toast } from '@/platform/toast'
import {
  downloadAddress,
  downloadPackage,
  installPackage,
  isDownloaded,
  packagePath,
} from '@/shell/appPackage'

/** Offers a new version, or insists on it, as its record says. */
export function useUpgrade(record: AppVersion) {
  const { showModal, showPop, onBack, navigateBack } = usePage()
  const { updateMode: mode } = record
  const verb = record.updateType === 1 ? '升级' : '更新'
  const forced = [2, 6, 8].includes(mode)
  const installs = [1, 2, 5, 6].includes(mode)
  const isResource = mode === 5 || mode === 6

  const state = ref<'none' | 'downloading' | 'downloaded' | 'failed'>('none')
  const percent = ref(0)
  const installing = ref(false)
  let left = false
  onBeforeUnmount(() => (left = true))

  const leave = () => (forced ? quit() : navigateBack())
  if (forced)
    onBack(() => {
      quit()
      return true
    })

  async function download() {
    state.value = 'downloading'
    percent.value = 0
    const arrived = await downloadPackage(record, (part) => (percent.value = Math.floor(part * 100)))
    state.value = arrived ? 'downloaded' : 'failed'
    if (left) return
    if (arrived) await install()
    else toast('下载失败,请检查网络...')
  }

  async function install() {
    installing.value = true
    if (isResource) toast(`应用正在${verb}中...`)
    const refused = await installPackage(packagePath(record), record)
    if (refused) {
      installing.value = false
      return toast(`应用${verb}失败!`)
    }
    storage.set('appHasNewVersion', false)
    if (left) return
    if (mode === 6) return announceRestart()
    if (mode === 5) toast('应用资源更新完成,下次启动生效!')
    await leave()
  }

  function announceRestart() {
    showModal({ content: '应用资源更新完成,应用即将重新启动！' })
    watch(showPop, () => setTimeout(() => left || restart(), 3000), { once: true })
  }

  if (installs)
    isDownloaded(record).then((there) => {
      if (there && state.value === 'none') state.value = 'downloaded'
    })

  const steps = {
    none: { text: `立即${verb}`, act: download },
    downloading: { text: '下载中...', act: undefined },
    downloaded: { text: '立即安装', act: install },
    failed: { text: '重新下载', act: download },
  }
  const goToPage = { text: '去下载', act: () => openBrowser(downloadAddress(record)) }
  /** The button that goes on with the update; none for a mode that this app does not know. */
  const next = computed(() => {
    if (installs) return steps[state.value]
    return mode === 7 || mode === 8 ? goToPage : undefined
  })

  return { verb, forced, percent, installing, next, leave }
}

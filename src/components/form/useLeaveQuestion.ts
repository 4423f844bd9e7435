import { usePage } from '@/components/page/usePage'

/** Asks before Back drops what the person has filled in, or the part of it that `lost` names; gives a way to leave unasked. */
export function useLeaveQuestion(isFilled: () => boolean, lost = '已填写的数据') {
  const { onBack, navigateBack, showModal } = usePage()
  let mayLeave = false
  const leave = () => {
    mayLeave = true
    return navigateBack()
  }
  onBack(() => {
    if (mayLeave || !isFilled()) return false
    showModal({
      title: '返回',
      content: `是否返回上一页面，返回后${lost}将不做保留，请选择？`,
      confirmText: '确认返回',
      cancelText: '继续填写',
      showCancelButton: true,
      confirm(close) {
        close()
        void leave()
      },
    })
    return true
  })
  return leave
}

import { ref } from 'vue'

/** Whether a page's side drawer is open. */
export function handleIsShowDrawer() {
  const isShowDrawer = ref(false)
  return {
    isShowDrawer,
    handleIsShowDrawer: () => void (isShowDrawer.value = true),
    close: () => void (isShowDrawer.value = false),
  }
}

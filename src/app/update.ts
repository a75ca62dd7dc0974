import { checkAndroidVersion, packageUrl, type VersionRecord } from '@/api/entry'
import { download } from '@/api/request'
import { baseUrl, version } from '@/deployment'
import { labelled, phrase, t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { phone, type PackageInstaller } from '@/platform/phone'
import { store } from '@/session/store'
import { ask } from '@/ui/overlay/dialog'
import { loadingOf, toast } from '@/ui/notice'
import { restart } from './builds'

/** Offers the server's app package if its version differs, even if it is older. */
export async function androidCheckUpload(): Promise<void> {
  const { packages } = phone
  if (!packages) return
  const answer = await checkAndroidVersion()
  if (!answer.ok) return
  const record = answer.value
  const whole = [record.versionName, record.branch, record.appName].every(part => typeof part === 'string')
  if (!whole || record.versionName === version) return

  if (record.reDownload) {
    const title = t('components.app.upgradeVersion')
    if (!(await ask({ title, content: t('components.app.upgradeVersionTip') }, { stays: true }))) return
    if (!(await phone.openLink(packageUrl(record)))) toast(t('components.app.downloadFail'))
    return
  }
  const content = [
    labelled('components.app.nowVersion', `v${version}`),
    labelled('components.app.newVersion', `v${record.versionName}`),
    phrase('components.app.upgradeTip', '？'),
  ].join('\r\n')
  if (await ask({ title: t('components.app.upgrade'), content }, { stays: true })) await update(record, packages)
}

async function update(record: VersionRecord, packages: PackageInstaller) {
  const endLoading = loadingOf(entries.at(-1))()
  const file = await download({
    url: packageUrl(record).slice(baseUrl.length),
    onProgress(received, total) {
      endLoading()
      if (total) store.setDownProgress(Math.trunc((received / total) * 100))
    },
  }).then(
    result => (result.statusCode === 200 ? result.file : undefined),
    () => undefined,
  )
  endLoading()
  store.setDownProgress('')
  if (!file) return toast(t('components.app.downloadFail'))

  const outcome = (await packages.verify(file)) ? await packages.install(file, record.appName) : 'failed'
  if (outcome === 'failed') toast(t('components.app.setupFail'))
  if (outcome === 'installed') restart(packages.restart)
}

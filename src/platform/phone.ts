// The features of a phone, implemented here for browsers. Tests and native shells replace them with `usePhone`. Some features need
// "the messaging platform": a messaging app that runs small apps inside it, called mini-programs.
import type { Point } from '@/domain/map'
import type { PicturePicker, PicturesPicker, VideoPicker } from './pickFile'
import type { ChangeSender, FormSender } from './send'

/** The phone's password store. */
export interface SecretStorage {
  /** The stored password of this user. Undefined if there is none, or if the phone would have to ask the user. */
  read(username: string): Promise<string | undefined>
  write(username: string, secret: string): Promise<void>
}

/** The phone's own code scanner. Resolves with undefined if the user cancels. Rejects if it can't read the code. */
export type CodeScanner = () => Promise<string | undefined>

/** Installs a downloaded app package. */
export interface PackageInstaller {
  /** Whether the file is an intact package of this app, with the same signature as the running one. */
  verify(file: Blob): Promise<boolean>
  /** 'handed over': the phone's own installer continues. */
  install(file: Blob, name: string): Promise<'installed' | 'handed over' | 'failed'>
  restart(): void
}

/** The update service of the platform on which the app runs. */
export interface UpdateService {
  /** Calls `found` once if there is a newer version. */
  onNewVersion(found: () => void): void
  /** Whether the newer version can be applied. */
  ready(): Promise<boolean>
  /** Restarts into the newer version. */
  apply(): void
}

/** The messaging platform's privacy service. Mini-programs must ask it before they use protected features. */
export interface PrivacyService {
  /** Whether the user still has to agree, and the title of the platform's privacy guide. Rejects if the service doesn't reply. */
  setting(): Promise<{ needed: boolean; guide: string }>
  /** Records the user's consent. Resolves with whether that worked. */
  agree(): Promise<boolean>
  showGuide(): void
}

/** A payment that the server has prepared for the messaging platform. */
export interface PaymentRequest {
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

/** A mini-program of the messaging platform, with the page to open and the data that it receives. */
export interface MiniProgram {
  appId: string
  path: string
  extra: Record<string, unknown>
}

/** The phone's features. Browsers lack the optional ones. */
export interface Phone {
  lockPortrait(): void
  secrets: SecretStorage
  /** Without it, the app uses its own scanner. */
  scanCode?: CodeScanner
  /** Undefined if the phone can't install Android packages. */
  packages: PackageInstaller | undefined
  updates?: UpdateService
  /** Calls `hear` each time the user returns from another app, with the data from there. */
  onReturn?: (hear: (extra: Record<string, unknown>) => void) => void
  /** Opens a mini-program in place of the app. `onReturn` receives the data that it returns. */
  openMiniProgram?: (program: MiniProgram) => void
  /**
   * The phone number of the user's account on the messaging platform, encrypted with that account's session key. Undefined if he
   * declines.
   */
  accountPhone?: () => Promise<{ encryptedData: string; iv: string } | undefined>
  /** Opens a link in the system browser. Resolves with whether that worked. */
  openLink(address: string): Promise<boolean>
  /** Copies a text to the clipboard. Resolves with whether that worked. */
  copy(text: string): Promise<boolean>
  privacy?: PrivacyService
  /** Lets the user pay. Resolves when he is back in the app, with 'unknown' if the payment service has reported no outcome. */
  pay?: (request: PaymentRequest) => Promise<'paid' | 'cancelled' | 'unknown'>
  /** The user's profile on the messaging platform. Undefined if he declines. */
  accountProfile?: () => Promise<{ nickName?: string } | undefined>
  /** The phone's position. Undefined if it is unknown, or if the user doesn't allow the app to read it. */
  position(): Promise<Point | undefined>
  /** In a browser, callers import the pickers of `pickFile.ts`, so that the sign-in page loads without them. */
  pickPicture?: PicturePicker
  pickPictures?: PicturesPicker
  pickVideo?: VideoPicker
  sendForm: FormSender
  sendChange: ChangeSender
}

declare global {
  // Only some browsers store passwords for an app, so TypeScript doesn't know these types.
  interface CredentialRequestOptions {
    password?: boolean
  }
  interface Window {
    PasswordCredential?: new (data: { id: string; password: string }) => Credential & { password: string }
  }
}

const packages: PackageInstaller = {
  // A browser can't check the signature. The phone's own installer does.
  verify: async file => file.size > 0,
  async install(file, name) {
    saveFile(file, name)
    return 'handed over'
  },
  restart: () => location.reload(),
}

const browser: Phone = {
  scanCode: undefined,
  updates: undefined,
  onReturn: undefined,
  openMiniProgram: undefined,
  accountPhone: undefined,
  privacy: undefined,
  pay: undefined,
  accountProfile: undefined,
  pickPicture: undefined,
  pickPictures: undefined,
  pickVideo: undefined,
  // Loaded on demand, since the sign-in page needs neither.
  sendForm: async (...form) => (await import('./send')).sendForm(...form),
  async sendChange(...change) {
    // Destructured, since `fetch` can't be called as a method.
    const { sendChange } = await import('./send').catch(() => ({ sendChange: fetch }))
    return sendChange(...change)
  },
  lockPortrait() {
    const { orientation } = screen as { orientation?: { lock?: (to: string) => Promise<void> } }
    void orientation?.lock?.('portrait-primary').catch(() => undefined) // only an installed app may
  },
  secrets: {
    async read(username) {
      if (!window.PasswordCredential) return undefined
      const credential = await navigator.credentials.get({ password: true, mediation: 'silent' }).catch(() => null)
      return credential?.id === username ? (credential as Credential & { password: string }).password : undefined
    },
    async write(username, secret) {
      if (!window.PasswordCredential || !username) return
      await navigator.credentials
        .store(new window.PasswordCredential({ id: username, password: secret }))
        .catch(() => undefined)
    },
  },
  // Some tests run without a browser.
  packages: typeof navigator !== 'undefined' && /Android/i.test(navigator.userAgent) ? packages : undefined,
  async openLink(address) {
    const link = Object.assign(document.createElement('a'), { href: address, target: '_blank', rel: 'noopener' })
    link.click()
    return true
  },
  async copy(text) {
    try {
      await navigator.clipboard.writeText(text)
      return true
    } catch {
      return copySelected(text)
    }
  },
  position: () =>
    new Promise(resolve =>
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => resolve({ lng: Number(coords.longitude.toFixed(6)), lat: Number(coords.latitude.toFixed(6)) }),
        () => resolve(undefined),
        { enableHighAccuracy: true, timeout: 10_000 },
      ),
    ),
}

/** The old way to copy. Over plain http, browsers offer no other. */
function copySelected(text: string): boolean {
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.style.cssText = 'position: fixed; opacity: 0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

/** Saves a file to the phone's downloads. */
export function saveFile(file: Blob, name: string): void {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}

/** The phone on which the app runs. */
export const phone: Phone = { ...browser }

/** Replaces these features of the browser, and resets all others to the browser's. */
export const usePhone = (features: Partial<Phone> = {}): Phone => Object.assign(phone, browser, features)

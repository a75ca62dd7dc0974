// What a phone can do, one small interface each. The browser's forms stand here; tests and a native shell bring their own.
import type { Point } from '@/domain/map'
import type { PicturePicker, PicturesPicker, VideoPicker } from './pickFile'
import type { ChangeSender, FormSender } from './send'

/** One secret, kept where only the phone's owner gets at it. */
export interface SecretStorage {
  /** The secret kept for this user; undefined when there is none, or none without asking. */
  read(username: string): Promise<string | undefined>
  write(username: string, secret: string): Promise<void>
}

/** A scanner of the phone's own. Resolves with a code's text, or undefined when the user gave up; rejects when it can't be read. */
export type CodeScanner = () => Promise<string | undefined>

/** Puts a downloaded app package in place. */
export interface PackageInstaller {
  /** Whether the file is an intact package of this very app, signed like the running one. */
  verify(file: Blob): Promise<boolean>
  /** "handed over": the phone goes on by itself. */
  install(file: Blob, name: string): Promise<'installed' | 'handed over' | 'failed'>
  restart(): void
}

/** The platform's own update service, where there is one. */
export interface UpdateService {
  /** Calls back once when there is a newer version than the running one. */
  onNewVersion(found: () => void): void
  /** Resolves with whether the newer version is ready to be applied. */
  ready(): Promise<boolean>
  /** Restarts into the newer version. */
  apply(): void
}

/** The messaging platform's privacy service, which its mini-programs have to ask before they use protected features. */
export interface PrivacyService {
  /** Whether the user still has to agree, and what the platform's privacy guide is called. Rejects without an answer. */
  setting(): Promise<{ needed: boolean; guide: string }>
  /** Records the consent with the platform; resolves with whether it did. */
  agree(): Promise<boolean>
  showGuide(): void
}

/** An order that the messaging platform's payment service asks the user to pay, as the server has prepared it. */
export interface PaymentRequest {
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

/** A mini-program of the messaging platform, the page on which it opens, and what it is handed. */
export interface MiniProgram {
  appId: string
  path: string
  extra: Record<string, unknown>
}

export interface Phone {
  lockPortrait(): void
  secrets: SecretStorage
  /** Missing in a browser: the app then reads codes by itself. */
  scanCode?: CodeScanner
  /** Missing where the app's package, which is for Android, can't be installed. */
  packages: PackageInstaller | undefined
  updates?: UpdateService
  /** Tells what another app handed back, each time the user returns from one. A browser hears nothing of that. */
  onReturn?: (hear: (extra: Record<string, unknown>) => void) => void
  /** Leaves the app for a mini-program; `onReturn` tells what that one hands back. A browser can't open any. */
  openMiniProgram?: (program: MiniProgram) => void
  /**
   * The phone number of the user's account on the messaging platform, enciphered with the session key of that account;
   * undefined when he declines. Missing in a browser.
   */
  accountPhone?: () => Promise<{ encryptedData: string; iv: string } | undefined>
  /** Opens a link in the system browser; resolves with whether that worked. */
  openLink(address: string): Promise<boolean>
  /** Puts a text on the clipboard; resolves with whether that worked. */
  copy(text: string): Promise<boolean>
  /** Missing in a browser: no platform asks for a consent there. */
  privacy?: PrivacyService
  /**
   * Lets the user pay, and resolves when he is back in the app: "unknown" when he came another way than through the payment
   * service, which then hasn't said what became of it. Missing in a browser.
   */
  pay?: (request: PaymentRequest) => Promise<'paid' | 'cancelled' | 'unknown'>
  /** The user's profile on the messaging platform; undefined when he declines. Missing in a browser. */
  accountProfile?: () => Promise<{ nickName?: string } | undefined>
  /** Where the phone is; undefined when it doesn't know or may not tell. */
  position(): Promise<Point | undefined>
  /** Missing in a browser, as the next two: `pickFile.ts` has its forms, which the start needn't bring. */
  pickPicture?: PicturePicker
  pickPictures?: PicturesPicker
  pickVideo?: VideoPicker
  sendForm: FormSender
  sendChange: ChangeSender
}

declare global {
  // Only some browsers keep passwords for an app.
  interface CredentialRequestOptions {
    password?: boolean
  }
  interface Window {
    PasswordCredential?: new (data: { id: string; password: string }) => Credential & { password: string }
  }
}

const packages: PackageInstaller = {
  // A browser sees neither the signer nor an installed app: the phone's own installer checks the file it is handed.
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
  // Both have come with what follows the sign-in page.
  sendForm: async (...form) => (await import('./send')).sendForm(...form),
  async sendChange(...change) {
    const { sendChange } = await import('./send').catch(() => ({ sendChange: fetch })) // which can't be called as a part of an object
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
  // Rules are also tested where there is no browser.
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

/** The old way to copy, which plain http leaves. */
function copySelected(text: string): boolean {
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.style.cssText = 'position: fixed; opacity: 0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

/** Hands a file to the phone's downloads. */
export function saveFile(file: Blob, name: string): void {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}

/** The phone that the app runs on. */
export const phone: Phone = { ...browser }

/** Puts other forms in the place of some of the browser's; without any, the browser's come back. */
export const usePhone = (forms: Partial<Phone> = {}): Phone => Object.assign(phone, browser, forms)

import { effectScope, shallowReactive } from 'vue'
import { t } from '@/language'
import { useIsOpen, useOnTop } from '@/navigation/pageStack'
import { trackUnsaved } from '@/navigation/unsaved'
import { accountKey } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { notifierFor } from './page/outcome'

/** An upload that the server hasn't stored yet: in flight or lost. */
interface Unstored<Chosen> {
  chosen: Chosen
  isLost: boolean
}
export type UnstoredIn<Chosen> = Map<string | number, Unstored<Chosen>>

/**
 * Keeps an account's uploads until the server has stored them, even after their page has closed. Each belongs to a `subject`, such
 * as a machine, and to a place in it, such as a field. Delete an entry to discard its upload.
 */
export function keepUnstored<Chosen>(): (subject?: string) => UnstoredIn<Chosen> {
  const kept = new Map<string, UnstoredIn<Chosen>>()
  onSessionEnd(() => kept.forEach(places => places.clear()))
  // Detached: it must outlive the page.
  effectScope(true).run(() => trackUnsaved(() => [...kept.values()].some(({ size }) => size > 0)))
  return (subject = '') => {
    const key = `${accountKey()} ${subject}`
    const places = kept.get(key) ?? shallowReactive(new Map<string | number, Unstored<Chosen>>())
    kept.set(key, places)
    return places
  }
}

/** The upload in flight for a place, if any. */
export function uploadInFlight<Chosen>(places: UnstoredIn<Chosen>, place: string | number): Chosen | undefined {
  const { chosen, isLost } = places.get(place) ?? {}
  return isLost ? undefined : chosen
}
/** The lost upload for a place, if any. */
export function lostUpload<Chosen>(places: UnstoredIn<Chosen>, place: string | number): Chosen | undefined {
  const { chosen, isLost } = places.get(place) ?? {}
  return isLost ? chosen : undefined
}

/** Marks an upload as in flight. Returns functions to report its outcome. */
export function trackUpload<Chosen>(places: UnstoredIn<Chosen>, place: string | number, chosen: Chosen) {
  const mine = { chosen, isLost: false }
  places.set(place, mine)
  /** False once the upload was replaced or discarded, or the session has ended. */
  const isWanted = () => places.get(place) === mine
  return {
    isWanted,
    arrived: () => void (isWanted() && places.delete(place)),
    /** `rest`: what has to be resent, if only some of several files were lost. */
    lost: (rest = chosen) => void (isWanted() && places.set(place, { chosen: rest, isLost: true })),
  }
}

/** Reports a lost upload to a user who has left its page. `why` is the server's message, if any. */
export function useLossNotice(): (picture: string, why: string) => void {
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  return (picture, why) => {
    if (!isOpen()) notifierFor(isOnTop, picture).say({ text: why || t('own.pictureSlot.lost'), duration: 4000 })
  }
}

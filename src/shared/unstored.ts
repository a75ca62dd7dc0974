import { effectScope, shallowReactive } from 'vue'
import { t } from '@/language'
import { useIsOpen, useOnTop } from '@/navigation/pageStack'
import { trackUnsaved } from '@/navigation/unsaved'
import { accountKey } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { notifierFor } from './page/outcome'

/** What was chosen for a place and isn't stored there yet: it is on its way or, once lost, can be sent again. */
interface Unstored<Chosen> {
  chosen: Chosen
  isLost: boolean
}
export type UnstoredIn<Chosen> = Map<string | number, Unstored<Chosen>>

/**
 * Keeps what the user has chosen until it is stored: what it gives has it by place, for the account and the subject that it is
 * asked for. Who opens a page again finds it there; who takes it out gives it up.
 */
export function keepUnstored<Chosen>(): (subject?: string) => UnstoredIn<Chosen> {
  const kept = new Map<string, UnstoredIn<Chosen>>()
  onSessionEnd(() => kept.forEach(places => places.clear()))
  // As long as the app runs: it is kept without its page, too.
  effectScope(true).run(() => trackUnsaved(() => [...kept.values()].some(({ size }) => size > 0)))
  return (subject = '') => {
    const key = `${accountKey()} ${subject}`
    const places = kept.get(key) ?? shallowReactive(new Map<string | number, Unstored<Chosen>>())
    kept.set(key, places)
    return places
  }
}

export function onTheWayTo<Chosen>(places: UnstoredIn<Chosen>, place: string | number): Chosen | undefined {
  const { chosen, isLost } = places.get(place) ?? {}
  return isLost ? undefined : chosen
}
export function lostFrom<Chosen>(places: UnstoredIn<Chosen>, place: string | number): Chosen | undefined {
  const { chosen, isLost } = places.get(place) ?? {}
  return isLost ? chosen : undefined
}

/** Notes that something is on its way to its place; what is given back says what became of it. */
export function setOut<Chosen>(places: UnstoredIn<Chosen>, place: string | number, chosen: Chosen) {
  const mine = { chosen, isLost: false }
  places.set(place, mine)
  /** Not once another one was chosen for its place, it was given up, or its account has left. */
  const isWanted = () => places.get(place) === mine
  return {
    isWanted,
    arrived: () => void (isWanted() && places.delete(place)),
    /** `rest`: what of it has to be sent again. */
    lost: (rest = chosen) => void (isWanted() && places.set(place, { chosen: rest, isLost: true })),
  }
}

/** Says to who has left the page that a picture was lost there, and why; on the page its place says so. */
export function useLossElsewhere(): (picture: string, why: string) => void {
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  return (picture, why) => {
    if (!isOpen()) notifierFor(isOnTop, picture).say({ text: why || t('own.pictureSlot.lost'), duration: 4000 })
  }
}

/*
 * Interprets the state of a role or an account, and builds the row action that switches it.
 */
import { question, t } from '@/language'
import type { Answer } from '@/api/operation'
import type { Grant } from '@/session/menuTable'
import type { RowAction } from '@/shared/page/useRowActions'
import type { Saving } from '@/shared/page/useSave'

/** The states of a role or an account. */
export const states = { enabled: 1, stopped: 2 }
/**
 * Accepts the state as a number or as text: 1 and "1" are enabled. Other values, including a
 * missing one, count as stopped.
 */
export const isEnabled = ({ state }: { state: unknown }): boolean => Number(state) === states.enabled

/** The action that stops or starts a role or an account. */
export function toggleAction(
  row: { state: unknown },
  {
    right,
    stop,
    start,
    change,
  }: {
    right: Grant
    stop: () => Promise<Answer<void>>
    start: () => Promise<Answer<void>>
    change: (saving: Saving<void>) => unknown
  },
): RowAction {
  // Read once, when the action is built, so the title, the question and the request agree even if
  // the row changes before the tap.
  const runs = isEnabled(row)
  const name = runs ? 'pages.advertisement.pause' : 'pages.machine.enable'
  return {
    title: t(name),
    right,
    run: () =>
      change({
        question: question(name),
        danger: runs,
        send: () => (runs ? stop : start)(),
        done: t('tips.operateSuccess'),
      }),
  }
}

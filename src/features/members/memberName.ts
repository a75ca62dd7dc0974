import { labelled } from '@/language'
import { usePicking, usePageQuery } from '@/navigation/pageStack'
import type { Id } from '@/api/records'

export const memberTitle = (name: string | undefined, id: Id): string => name || labelled('userDetail.user_id_txt', id)

/** The member's name, if the previous page has passed it, else his id. */
export function useMemberName(): string {
  const { given } = usePicking<{ name: string }, never>()
  return memberTitle(given?.name, usePageQuery().text('user_id') ?? '')
}

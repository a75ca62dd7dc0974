import type { Id } from '@/api/records'
import type { ShareConfig } from '@/api/statistics'
import { sameId } from '@/domain/records'

export interface ShareChoice {
  id: Id
  title: string
}

/**
 * The profit shares that an account can choose. `all`, their sum, is only for the main account (level 1) and for accounts without a
 * share.
 */
export function shareChoices(
  configs: readonly ShareConfig[],
  all: ShareChoice,
  { account_id, account_level = 1 }: { account_id?: Id; account_level?: number },
): readonly ShareChoice[] {
  const choices = (own: readonly ShareConfig[]) =>
    own.map(({ share_id, share_title }) => ({ id: share_id, title: share_title }))
  if (account_level <= 1) return [all, ...choices(configs)]
  const own = configs.filter(({ detail }) => detail.some(({ id }) => sameId(id, account_id)))
  return own.length ? choices(own) : [all]
}

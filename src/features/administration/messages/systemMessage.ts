import type { MessageRecord } from '@/api/administration'
import { isRecord } from '@/domain/records'
import { asIs, labelled, t, type TextKey } from '@/language'

/** Fields with their labels, in display order. */
type Labels = Record<string, TextKey>

interface SystemKind {
  name: TextKey
  /** The fields of `detail`, if it is a JSON record. */
  details?: Labels
  /** The message's own fields, if `detail` is plain text. */
  plain?: Labels
  /** Replaces the message's title, if `detail` is plain text. */
  plainName?: TextKey
}
const kinds: Partial<Record<number, SystemKind>> = {
  1: {
    name: 'pages.message.requestToJoin',
    details: {
      apply_name: 'pages.message.applyName',
      apply_phone: 'pages.message.applyPhone',
      apply_wx: 'pages.message.applyWechat',
      apply_community: 'pages.message.applyCommunity',
      community_address: 'pages.message.communityAddress',
      occupation: 'pages.message.job',
      introducer_name: 'pages.message.introducerName',
      introducer_phone: 'pages.message.introducerPhone',
      apply_explain: 'pages.message.applyExplain',
    },
    plain: {
      name: 'pages.message.applyName',
      content: 'pages.message.applyPhone',
      detail: 'pages.message.joinAddress',
    },
    plainName: 'pages.message.shareJoin',
  },
  2: {
    name: 'pages.message.recommendedGoodProducts',
    details: {
      recommend_name: 'pages.message.recommendName',
      recommend_phone: 'pages.message.recommendPhone',
      goods_detail: 'pages.message.goodsDetail',
    },
    plain: { detail: 'pages.message.goodsDetail' },
  },
  3: { name: 'pages.message.appVersionUpgrade' },
  4: { name: 'pages.message.firmwareVersionUpgrade' },
  5: { name: 'pages.message.serverUpgradeReminder' },
}
/** For messages whose kind has no labels. */
const notice: Labels = { name: 'pages.message.theme', content: 'pages.message.content' }

function recordIn(details: unknown): Record<string, unknown> | undefined {
  try {
    const value: unknown = typeof details === 'string' ? JSON.parse(details) : details
    return isRecord(value) ? value : undefined
  } catch {
    return undefined
  }
}

export function systemMessage(message: MessageRecord) {
  const kind = kinds[message.type]
  const details = kind?.details && recordIn(message.detail)
  const values: Record<string, unknown> = details ?? { ...message }
  const labels = (details ? kind.details : kind?.plain) ?? notice
  const labelFor = (field: string) => (Object.hasOwn(labels, field) ? labels[field]! : asIs(field))
  const line = (field: string) => labelled(labelFor(field), values[field] as string)

  return {
    name: kind ? t(kind.name) : '',
    /** The subject of the message. */
    about: !kind?.details
      ? t('pages.message.systemPush')
      : kind.plainName && !details
        ? t(kind.plainName)
        : message.title,
    /** Labels and values, without empty ones. */
    lines: Object.entries(labels).flatMap(([field, label]) =>
      values[field] || values[field] === 0 ? [[label, values[field]] as const] : [],
    ),
    /** The text to copy. Includes fields of `detail` without a label. */
    text: () =>
      details
        ? Object.keys(details)
            .map(field => `${line(field)}\n`)
            .join('')
        : Object.keys(labels).map(line).join('\n'),
  }
}

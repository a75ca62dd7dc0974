// Fields that these pages don't need.
import { it } from 'vitest'
import type { PageAddress } from '@/navigation/pages'
import { opensWithout } from './everyReply'

it.each<[address: PageAddress, field: string]>([
  ['managementItem_2/gameSetting/gameSetting', 'machine_has_address'],
  ['managementItem_5/machineChannel/remoteShipment', 'machine_has_address'],
  ['managementItem_5/formworkDetail/weighFormwork', 'channel_id'],
  ['managementItem_14/messageSettings/messageSettings', 'agent_entry_status'],
  ['profile/license/license', 'agent_adapay_status'],
  ['managementItem_7/userDetail/vipDetail', 'balance'],
  ['managementItem_7/userDetail/userDetail', 'balance'],
])('%s opens if replies lack %s', opensWithout)

import { dayFromNow, timeAgo } from '../clock'
import { table } from '../table'
import type { Machine } from './machines'

/** `rule_id`: the granted ids, joined by commas. */
export const roles = table('id', {
  id: 0,
  title: '',
  state: 1,
  rule_id: '',
  role_avatar: '',
  create_date: '',
})

export const subAccounts = table('id', {
  id: 0,
  username: '',
  nickname: '',
  avatar: '',
  mobile: '',
  email: '',
  state: 1,
  role_id: 0,
})

/** `type`: 0 machine, 1 order, 2 mini-program; `state`: 0 untreated, 1 processed, 2 ignored. */
export const complaints = table('id', {
  id: 0,
  type: 0,
  state: 0,
  member_id: 0,
  member_name: '',
  avatar: '',
  mobile: '',
  content: '',
  target: '',
  detail: '',
  create_date: '',
})

/** `kind`: 1 revenue of a day, 2 goods run out, 3 fault, 4 system; `state`: 1 new, 2 read. */
export const reminders = table('id', {
  id: 0,
  kind: 1,
  state: 1,
  time: '',
  machine_id: 0,
  type: 0,
  title: '',
  name: '',
  content: '',
  detail: '',
})

/** Who wants to join, and what is recommended: in fields, or as one text. */
const fromCommunity = [
  {
    type: 1,
    title: '社区团长申请',
    detail: JSON.stringify({
      apply_name: '陈静',
      apply_phone: '13700007001',
      apply_wx: 'chenjing',
      apply_community: '滨江花园',
      community_address: '滨江路 88 号',
      occupation: '物业经理',
      introducer_name: '',
      introducer_phone: '',
      apply_explain: '小区有 1200 户，大堂有空位',
      apply_time: '2026-01-02',
    }),
  },
  { type: 1, name: '刘洋', content: '13700007002', detail: '科技园二路 5 号 B 座' },
  {
    type: 2,
    title: '新品推荐',
    detail: JSON.stringify({
      recommend_name: '周敏',
      recommend_phone: '13700007003',
      goods_detail: '低糖乌龙茶 500 ml，建议零售价 4.50',
    }),
  },
]

const rightsOfOffice = '1,2,3,8,9,10,95,116,117'
/** The platform's web panel grants something that the app doesn't have. */
const rightsOfInspectors = '8,9,10,900'
const staff = ['王芳', '李伟', '张敏', '刘静', '陈磊', '杨洋', '赵晓燕', '欧阳建国', 'Анна Смирнова', 'Ploy']

export const administrationRecords = (machines: Machine[]) => ({
  roles: ['店长', '财务', '巡检员（外包，仅查看）'].map((title, n) =>
    roles.make({
      id: n + 11,
      title,
      state: n === 1 ? 2 : 1,
      rule_id: [rightsOfOffice, '1,2,3', rightsOfInspectors][n],
      create_date: timeAgo(90_000 + n * 3000),
    }),
  ),
  subAccounts: [
    subAccounts.make({
      id: 12,
      username: 'office',
      nickname: '前台小李',
      mobile: '13600136000',
      email: 'office@example.com',
      avatar: '/pictures/members/12.svg',
      role_id: 11,
    }),
    subAccounts.make({ id: 13, username: 'guest', nickname: '' }),
    ...Array.from({ length: 43 }, (_, n) =>
      subAccounts.make({
        id: n + 14,
        username: `staff${n + 14}`,
        nickname: [staff[n % 10], n > 9 ? Math.ceil(n / 10) : ''].join(''),
        mobile: String(13500000000 + n * 7919),
        email: n % 4 ? `staff${n + 14}@example.com` : '',
        avatar: `/pictures/members/${n + 14}.svg`,
        state: n % 9 ? 1 : 2,
        role_id: n % 3 ? 11 : 13,
      }),
    ),
  ],
  complaints: Array.from({ length: 24 }, (_, n) =>
    complaints.make({
      id: n + 1,
      type: n % 3,
      state: n < 5 ? 0 : 1 + (n % 2),
      member_id: 5001 + n,
      member_name: ['陈静', '刘洋', '“夜跑的猫”🐈'][n % 3],
      mobile: String(13700000000 + n * 7919),
      content: ['付款后没有出货', '饮料是温的', '小程序打不开优惠券，点了很多次都提示网络错误，请尽快处理'][n % 3],
      target: machines[n % (machines.length || 1)]?.machine_code,
      detail: n < 5 || n % 2 ? '' : '已退款并致歉',
      create_date: timeAgo(70 + n * 800),
    }),
  ),
  reminders: [
    ...Array.from({ length: 25 }, (_, n) =>
      reminders.make({ id: n + 1, kind: 1, state: n < 3 ? 1 : 2, time: dayFromNow(-n - 1) }),
    ),
    ...machines
      .filter(machine => !machine.machine_is_warn)
      .slice(0, 30)
      .map(({ machine_id }, n) =>
        reminders.make({
          id: 101 + n,
          kind: 2,
          state: n < 4 ? 1 : 2,
          machine_id,
          name: '04,13',
          time: timeAgo(50 + n * 400),
        }),
      ),
    ...machines
      .filter(machine => machine.machine_off_state === 1)
      .slice(0, 30)
      .map(({ machine_id }, n) =>
        reminders.make({
          id: 201 + n,
          kind: 3,
          machine_id,
          name: 'E07',
          content: '设备离线超过 30 分钟',
          time: timeAgo(35 + n * 90),
        }),
      ),
    // With those from the community exactly one page of 20.
    ...fromCommunity.map((given, n) =>
      reminders.make({ id: 301 + n, kind: 4, time: timeAgo(100 + n * 300), ...given }),
    ),
    ...Array.from({ length: 20 - fromCommunity.length }, (_, n) =>
      reminders.make({
        id: 321 + n,
        kind: 4,
        state: n < 2 ? 1 : 2,
        type: 3 + (n % 3),
        name: ['应用升级', '固件升级', '服务器维护'][n % 3],
        content: '本周六凌晨 2:00 至 4:00 进行，期间请勿远程操控设备。',
        time: timeAgo(2000 + n * 4000),
      }),
    ),
  ],
})

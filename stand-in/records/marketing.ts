/*
 * Builds coupons, promotions, gifts, adverts, recommended drinks and the pictures and videos that
 * they show. `marketingRecords` takes the machines and returns a list for each kind of record; the
 * constants before it hold the templates, which it repeats by remainder until a list is full.
 * Records are put together by spreading objects, where the later one wins, so the order of the
 * spreads decides which dates remain. References between records are plain ids: gifts name
 * coupons, adverts name materials, and pushes name a machine and its goods.
 */
import { dayFromNow, timeAgo } from '../clock'
import { table } from '../table'

/**
 * Applies to whatever names no hours of its own. The tables below copy both ends into their own
 * fields, since each kind of record has its own prefix.
 */
const allDay = { start: '00:00:00', end: '23:59:59' }
/**
 * The zero date stands for an open end. "12.5% off everything new" puts it over the end date that
 * `daysAround` has set, which leaves a start without an end.
 */
const anyDay = '0000-00-00'

/**
 * `coupon_state`: 1 not started, 2 running, 3 expired, 4 paused, 5 ended; `coupon_online`: 0 online, 1 offline; `coupon_door`: the
 * least amount of an order; `coupon_cycle`: the days of validity after receipt.
 */
export const coupons = table('coupon_id', {
  coupon_id: 0,
  coupon_code: '',
  coupon_title: '',
  coupon_online: 0,
  coupon_state: 1,
  coupon_money: 0,
  coupon_num: 100,
  coupon_stock: 100,
  coupon_stock_use: 0,
  coupon_stock_rate: 0,
  coupon_discount: 1,
  coupon_door: 0,
  coupon_cycle: 0,
  coupon_time_start: anyDay,
  coupon_time_end: anyDay,
  coupon_limit: 0,
  coupon_create_time: '',
  received: 0,
})
export const aCoupon = coupons.make

/** `type`: 1 promotion, 2 gift for new users, 3 gift after a purchase; `active_state`: 1 to 4 as `coupon_state` above. */
export const activities = table('active_id', {
  active_id: 0,
  type: 1,
  active_title: '',
  active_alias_title: '',
  active_state: 1,
  active_door_type: 1,
  active_door: 0,
  active_type: 2,
  active_discount: 1,
  active_time_start: anyDay,
  active_time_end: anyDay,
  active_spot_start: allDay.start,
  active_spot_end: allDay.end,
  active_cycle: '7',
  active_first: 0,
  active_machine_id: '',
  active_range: 1,
  active_goods_id: '',
  active_style: 1,
  active_limit: 0,
  active_day: 0,
  coupon_id: '',
})

/** Advertising plans (`advert_type` 0) and photo ads (1). `advert_site`: 1 to 3 on machines, others in the mini-program. */
export const adverts = table('advert_id', {
  advert_id: 0,
  advert_type: 0,
  advert_title: '',
  advert_style: 1,
  advert_state: 1,
  advert_banner_time: 5,
  advert_site: 1,
  advert_start_date: anyDay,
  advert_end_date: anyDay,
  advert_start_time: allDay.start,
  advert_end_time: allDay.end,
  advert_cycle: '7',
  advert_first: 0,
  machine_id: '',
  source_id: '',
})

/** A drink that a machine recommends on its screen. */
export const pushes = table('picture_id', {
  picture_id: 0,
  picture_title: '',
  picture_state: 1,
  picture_start_date: anyDay,
  picture_end_date: anyDay,
  picture_start_time: allDay.start,
  picture_end_time: allDay.end,
  picture_cycle: '7',
  picture_first: 0,
  picture_machine_id: 0,
  picture_goods_id: 0,
  picture_source_id: 0,
})

/** `source_type`: 1 picture, 2 video. */
export const materials = table('source_id', { source_id: 0, source_type: 1, source_path: '' }, id => ({
  source_path: `/pictures/material/${id}.svg`,
}))
/**
 * Takes just the id, so that it can be passed straight to `map`, which also hands over an index.
 * The explicit path replaces the `.svg` one that the table derives from the id.
 */
const aVideo = (source_id: number) =>
  materials.make({ source_id, source_type: 2, source_path: `/pictures/material/${source_id}.webm` })

/**
 * Counts days from today, with negative numbers for the past: `daysAround(-5, 25)` began five days
 * ago and ends in 25 days. Both fields are set, so spreading it after other dates replaces the
 * start and the end together.
 */
const daysAround = (first: number, last: number) => ({
  active_time_start: dayFromNow(first),
  active_time_end: dayFromNow(last),
})

/** Weekdays: 1 to 6 Monday to Saturday, 0 Sunday, 7 every day. */
const workdays = '1,2,3,4,5'
/**
 * Narrows the hours within each valid day, independently of the dates. "Breakfast" runs from 06:30
 * to 10:00 on the days that its `active_cycle` lists.
 */
const hours = (active_spot_start: string, active_spot_end: string) => ({ active_spot_start, active_spot_end })
/**
 * A promotion's threshold and discount, each as a type and an amount.
 * Thresholds: 1 none, 2 the n-th piece (n is in the discount), 3 pieces, 4 money.
 * Discounts: 1 the price in tenths (9 is 10% off), 2 money off, 3 free pieces, 4 the n-th piece at half price.
 */
const offer = (
  [active_door_type, active_door]: [number, number],
  [active_type, active_discount]: [number, number],
) => ({
  active_door_type,
  active_door,
  active_type,
  active_discount,
})
/** One for each combination of threshold and discount that machines know. */
const promotions = [
  { active_title: 'Save 1 on any order', ...offer([1, 0], [2, 1]) },
  {
    active_title: 'Breakfast: second item half price',
    ...offer([2, 0], [4, 2]),
    ...hours('06:30:00', '10:00:00'),
    active_cycle: workdays,
  },
  { active_title: '12.5% off everything new', ...offer([1, 0], [1, 8.75]), active_time_end: anyDay },
  { active_title: 'Weekends: save 3 from 20', ...offer([4, 20], [2, 3]), active_cycle: '6,0' },
  {
    active_title: '“Midnight Diner” for everybody who works late: 10% off meals from 30 (on workdays after 20:00)',
    ...offer([4, 30], [1, 9]),
    ...hours('20:00:00', '23:30:00'),
    active_cycle: workdays,
  },
  {
    active_title: 'Summer on ice: buy three, get one free 🧊',
    ...offer([3, 3], [3, 1]),
    active_style: 2,
    active_limit: 2,
    active_day: 1,
  },
  { active_title: 'Save 1.50 on two items', ...offer([3, 2], [2, 1.5]), active_style: 2, active_limit: 5 },
  {
    active_title: 'Neighbors’ deal: 20% off three items',
    active_alias_title: 'Neighbours save',
    ...offer([3, 3], [1, 8]),
    active_range: 2, // communities, not machines
    active_machine_id: '1,2',
  },
]

/** Unlike in promotions, `active_door_type` 3 means money, and 4 pieces. */
const gifts = (active_machine_id: string) =>
  [
    { type: 2, active_title: 'Welcome gift', active_state: 2, coupon_id: '1' },
    { type: 2, active_title: 'Back-to-school welcome pack 🎒', ...daysAround(-5, 25), coupon_id: '2,1,1' },
    {
      type: 2,
      active_title:
        'For new customers in office buildings: a coffee coupon with the first purchase, one for each, while they last',
      active_state: 4,
      active_time_start: dayFromNow(-3),
      coupon_id: '3',
    },
    { type: 2, active_title: 'Match night', active_state: 3, ...daysAround(-60, -30), coupon_id: '4,5' },
    { type: 3, active_title: 'A gift with every order', active_state: 2, coupon_id: '1,2' },
    {
      type: 3,
      active_title: 'Spend 20, get three coupons',
      active_state: 2,
      active_door_type: 3,
      active_door: 20,
      active_limit: 2,
      active_day: 1,
      ...daysAround(-10, 20),
      coupon_id: '3,3,3',
    },
    {
      type: 3,
      active_title: 'Buy two, get a coupon',
      active_door_type: 4,
      active_door: 2,
      active_limit: 5,
      coupon_id: '2',
    },
    { type: 3, active_title: 'New Year encore', active_state: 3, ...daysAround(-90, -75), coupon_id: '4' },
  ].map(gift => activities.make({ active_machine_id, ...gift }))

/**
 * The same idea as `daysAround`, for the field names of adverts. `ads` calls it once, when the
 * module loads, whereas the dates of gifts are worked out on each call of `gifts`. The two ads in
 * state 3 get ranges that lie wholly in the past.
 */
const shows = (first: number, last: number) => ({
  advert_start_date: dayFromNow(first),
  advert_end_date: dayFromNow(last),
})
/**
 * Replaces the default banner time of 5 with 0. The ads that spread it name the sources 16 and 17,
 * which are the two videos among the materials; a picture id there would not fit the style.
 */
const video = { advert_style: 2, advert_banner_time: 0 }
/** Ads with every kind of time limit. The app doesn't know the `advert_site` 9. */
const ads = [
  { advert_title: 'Summer on ice 🧊', advert_state: 2, ...shows(-10, 50), advert_cycle: workdays },
  {
    advert_title: 'Breakfast coffee: second cup half price',
    advert_state: 2,
    advert_site: 2,
    advert_start_time: '06:30:00',
    advert_end_time: '10:00:00',
  },
  { advert_title: 'How our iced drinks are made', advert_state: 2, ...video, source_id: '16', advert_site: 3 },
  { advert_title: 'Try something new', advert_state: 4, ...video, source_id: '16,17', advert_end_date: dayFromNow(20) },
  {
    advert_title: '“Midnight Diner” for everybody who works late (on workdays after 20:00)',
    ...shows(3, 33),
    advert_start_time: '20:00:00',
    advert_end_time: '23:30:00',
    advert_cycle: workdays,
    advert_banner_time: 2.5,
  },
  { advert_title: 'Match night', advert_state: 3, ...shows(-60, -30), advert_site: 4, advert_cycle: '6,0' },
  { advert_type: 1, advert_title: 'Shop poster', advert_state: 2, advert_site: 4 },
  {
    advert_type: 1,
    advert_title: 'Members’ day poster',
    advert_site: 5,
    advert_end_date: dayFromNow(20),
    advert_cycle: '3',
  },
  {
    advert_type: 1,
    advert_title: 'Opening poster',
    advert_state: 3,
    ...shows(-90, -75),
    advert_site: 7,
    source_id: '4',
  },
  { advert_type: 1, advert_title: 'Light box in the station hall', advert_state: 4, advert_site: 9, source_id: '4,5' },
]

/**
 * Sets both ends for a recommendation. `marketingRecords` spreads it a second time, after the
 * template, to move those in state 3 into the past.
 */
const pushed = (first: number, last: number) => ({
  picture_start_date: dayFromNow(first),
  picture_end_date: dayFromNow(last),
})
/** Drinks with every kind of time limit. */
const recommended = [
  { picture_title: 'Today’s pick' },
  { picture_title: 'Breakfast: second item half price', picture_start_time: '06:30:00', picture_end_time: '10:00:00' },
  { picture_title: 'Summer on ice 🧊', ...pushed(-10, 50) },
  { picture_title: 'Try something new', picture_end_date: dayFromNow(20), picture_cycle: '6,0' },
  {
    picture_title: '“Midnight Diner” for everybody who works late (on workdays after 20:00)',
    ...pushed(3, 33),
    picture_start_time: '20:00:00',
    picture_end_time: '23:30:00',
    picture_cycle: workdays,
  },
]

/**
 * Needs the machines in the order of the fleet, because it takes the first of a family and the
 * first six of all. The coupons with ids 1 to 5, which the gifts refer to, must stay among those
 * made here.
 */
export const marketingRecords = (machines: { machine_id: number; machine_has_type: number }[]) => {
  // Gives 0 if the family is missing. The pushes for it then have machine 0 and goods ids from 0
  // to 6, rather than failing.
  const firstOf = (family: number) => machines.find(machine => machine.machine_has_type === family)?.machine_id ?? 0
  // With the default fleet these are 118 and 77. Pushes alternate between them, beginning with the
  // first.
  const drinkMachines = [firstOf(5), firstOf(8)]
  // One string of ids, as the records store it: "43,77,102,118,131,140" for the default fleet.
  // With fewer machines it is shorter, and with none it is empty.
  const some = machines
    .slice(0, 6)
    .map(machine => machine.machine_id)
    .join()
  // Runs in step with the coupon titles and discounts below, all chosen by `n % 4`. For n = 1 that
  // gives "Save 2 from 15", a least amount of 15 and a discount of 2. Change the three lists
  // together.
  const couponDoors = [0, 15, 0, 30]
  // The first six coupons are running, which covers all that the gifts hand out. After them the
  // states rotate: n = 7 is expired, 8 paused, 9 ended and 10 not started.
  const couponState = (n: number) => (n < 6 ? 2 : 1 + (n % 5))
  /** Expired coupons need fixed dates. */
  const couponDays = (n: number) =>
    couponState(n) !== 3 && n % 3
      ? { coupon_cycle: 7 }
      : { coupon_time_start: dayFromNow(-10), coupon_time_end: dayFromNow(couponState(n) === 3 ? -1 : 20) }
  // The coupon numbers have to agree with each other. For n = 10, 20 are used, 80 are left of 100,
  // and the rate is 20, which equals the number used only because `coupon_num` is 100. Received
  // coupons grow by 3 for each step and used ones by 2, so never more are used than received.
  return {
    coupons: Array.from({ length: 23 }, (_, n) =>
      coupons.make({
        coupon_id: n + 1,
        coupon_code: n % 2 ? '' : `YHQ${8800 + n}`,
        coupon_title: ['Save 1 on any order', 'Save 2 from 15', 'Save 3 on any order', 'Save 5 from 30'][n % 4],
        coupon_online: n % 2,
        coupon_state: couponState(n),
        coupon_money: n * 2 * (couponDoors[n % 4]! + 8.5),
        coupon_discount: [1, 2, 3, 5][n % 4],
        coupon_door: couponDoors[n % 4],
        ...couponDays(n),
        coupon_stock: 100 - n * 2,
        coupon_stock_use: n * 2,
        coupon_stock_rate: n * 2,
        received: n * 3,
        coupon_create_time: timeAgo(16_000 + n * 1300), // before its first day
      }),
    ),
    activities: [
      ...Array.from({ length: 23 }, (_, n) => {
        // Starts with 2 and goes through 3, 4 and 1. The expired state 3 falls on n = 1, 5, 9 and
        // so on.
        const active_state = 1 + ((n + 1) % 4)
        // The order of the spreads matters. General dates come first, the promotion may replace
        // them or the machines, and the past dates of an expired one come last. The promotion for
        // neighbors relies on this to put the communities "1,2" in place of machine ids.
        return activities.make({
          active_id: n + 1,
          active_state,
          active_first: n + 1,
          active_machine_id: some,
          active_goods_id: '1,2,3',
          ...(n % 2 ? {} : daysAround(-5, 25)),
          ...promotions[n % promotions.length],
          ...(active_state === 3 && daysAround(-60, -30)),
        })
      }),
      ...gifts(some).map((gift, n) => ({ ...gift, active_id: 51 + n })),
    ],
    adverts: ads.map((ad, n) =>
      adverts.make({ advert_id: n + 1, advert_first: n + 1, machine_id: some, source_id: '1,2,3', ...ad }),
    ),
    pushes: Array.from({ length: 12 }, (_, n) => {
      // States repeat every four and machines every two, so the first machine gets the states 1
      // and 3, and the second gets 2 and 4.
      const picture_state = 1 + (n % 4)
      const picture_machine_id = drinkMachines[n % drinkMachines.length]!
      // For n = 8 the goods id is 118 * 1000 + 1 = 118001. In state 3 the past dates must follow
      // the template: n = 2 takes "Summer on ice", whose own dates would still include today.
      return pushes.make({
        picture_id: n + 1,
        picture_state,
        picture_first: n + 1,
        picture_machine_id,
        // The drinks of machine 118 have the ids 118000, 118001 and so on.
        picture_goods_id: picture_machine_id * 1000 + (n % 7),
        picture_source_id: n % 3 ? n : 0,
        ...recommended[n % recommended.length],
        ...(picture_state === 3 && pushed(-60, -30)),
      })
    }),
    materials: [...Array.from({ length: 15 }, (_, n) => materials.make({ source_id: n + 1 })), ...[16, 17].map(aVideo)],
  }
}

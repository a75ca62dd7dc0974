/** The server's codes of the machine families. */
export const machineFamilies = {
  saleType: 1,
  freshType: 2,
  iceCreamType: 3,
  juiceType: 4,
  milkTeaType: 5,
  weightType: 6,
  riceType: 7,
  coffeeType: 8,
  shareCarType: 9,
  pizzaType: 10,
  diyMilkTeaType: 11,
  yogurtType: 12,
  noodleType: 13,
  cottonCandyType: 14,
  frenchFriesType: 15,
  hamburgerType: 16,
  frenchFriesSodaWaterType: 18,
} as const

/** The server's codes for machines with and without a screen. */
export const screenKinds = { isScreen: 1, noScreen: 2 } as const

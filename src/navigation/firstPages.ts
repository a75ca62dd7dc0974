/** The pages that can show when the app starts, with their titles. All others are in `pages.ts`, which loads later. */
export const firstPages = {
  'pages/login/login': 'pages.login.signIn',
  'pages/index/index': 'common.homePage',
} as const

export const entryPage = 'pages/login/login'
export const homePage = 'pages/index/index'

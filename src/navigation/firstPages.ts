/** The pages that can open before `pages.ts` has loaded, with their titles. */
export const firstPages = {
  'pages/login/login': 'pages.login.signIn',
  'pages/index/index': 'common.homePage',
} as const

export const entryPage = 'pages/login/login'
export const homePage = 'pages/index/index'

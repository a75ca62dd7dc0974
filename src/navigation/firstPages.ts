/** The pages that can show when the app starts, with their titles. They load without `pages.ts`, which lists all pages. */
export const firstPages = {
  'pages/login/login': 'pages.login.signIn',
  'pages/index/index': 'common.homePage',
} as const

export const entryPage = 'pages/login/login'
export const homePage = 'pages/index/index'

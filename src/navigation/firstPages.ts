/** The pages that the start brings with it, with the texts that their bars show; `pages.ts` has all, and comes with the others. */
export const firstPages = {
  'pages/login/login': 'pages.login.signIn',
  'pages/index/index': 'common.homePage',
} as const

export const entryPage = 'pages/login/login'
export const homePage = 'pages/index/index'

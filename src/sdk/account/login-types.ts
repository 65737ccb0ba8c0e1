/**
 * The names by which the analytics know how a login was made or why it was given up. The HarmonyOS channel also stores
 * the name for the last login.
 */
export const LOGIN_TYPE = {
  phone: '手机临时口令登录',
  channel: '第三方平台登录',
  account: '账号密码登录',
  refresh: '执行刷新接口登录',
  /** The player closed the login screen. */
  closed: '点击关闭按钮',
  /** The player closed the form that asks for his real name. */
  realName: '登录',
} as const

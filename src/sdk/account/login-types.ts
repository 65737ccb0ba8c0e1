/**
 * The ways in which a player logs in or gives up, as the analytics expect them. The HarmonyOS channel also stores the
 * way of the last login.
 */
export const LOGIN_TYPE = {
  phone: '手机临时口令登录',
  channel: '第三方平台登录',
  account: '账号密码登录',
  refresh: '执行刷新接口登录',
  /** The player closed the login screen. */
  closed: '点击关闭按钮',
  /** The player gave up at the real-name form. */
  realName: '登录',
} as const

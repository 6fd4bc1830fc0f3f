export const SERVER_TYPE = {
  development: 'development',
  staging: 'staging',
  production: 'production',
  test: 'test',
} as const;
export type ServerType = (typeof SERVER_TYPE)[keyof typeof SERVER_TYPE];

/** The scale of the client configuration's `debugLevel`. */
export const DEBUG_LEVEL = { OFF: 0, ERROR: 0, WARN: 100, INFO: 200, FINE: 300, FINER: 400, FINEST: 500 } as const;

export const VERSION_STATUS_ROUTE = 'version/status';

export const getVersionValidationRoute = (version: string) => `version/validate/${version}`;

/** `safe`: the version may still be used. `upToDate`: there is no newer one. */
export type VersionValidationResponse = { safe: boolean; upToDate: boolean };

export type VersionStatusResponse = { isBlocked: boolean };

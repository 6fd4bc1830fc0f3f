export const DEBUG_LOCAL_STORAGE_KEY = 'quorvine.debug';
export const DEBUG_SUB_COMPONENT_KEY_PREFIX = 'quorvine.debug.';
export const DEBUG_DISABLE_CACHE_LOCAL_STORAGE_KEY = 'quorvine.debug.disableCache';
export const DEBUG_DISABLE_LOCAL_CACHE_RESET_LOCAL_STORAGE_KEY = 'quorvine.debug.disableLocalCacheReset';

export const DebugSettingName = { GLOBAL: 'global', LOGS: 'logs', TOOLBAR: 'toolbar', STOPWATCH: 'stopwatch' } as const;

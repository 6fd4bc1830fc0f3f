export const DEBUG_LOCAL_STORAGE_KEY = 'quorvine.debug';
export const DEBUG_SUB_COMPONENT_KEY_PREFIX = 'quorvine.debug.';
export const DEBUG_DISABLE_CACHE_LOCAL_STORAGE_KEY = 'quorvine.debug.disableCache';
export const DEBUG_DISABLE_LOCAL_CACHE_RESET_LOCAL_STORAGE_KEY = 'quorvine.debug.disableLocalCacheReset';

export const DebugSettingName = {
  GLOBAL: 'global',
  LOGS: 'logs',
  STORE_DETAILS: 'storeDetails',
  TOOLBAR: 'toolbar',
  STOPWATCH: 'stopwatch',
} as const;

export const ENABLE_DEBUG_TOOLS = 'ENABLE_DEBUG_TOOLS';
export const DEBUG_TOOLBAR_SET_ENABLED = 'DEBUG_TOOLBAR_SET_ENABLED';
export const DEBUG_TOOL_TOGGLE = 'TOGGLE_DEBUG_TOOL';
export const DEBUG_TOOL_UPDATE = 'DEBUG_TOOL_UPDATE';
export const DOCUMENT_MODE_CALCULATION = 'DOCUMENT_MODE_CALCULATION';

export const DEBUG_TOOLS = {
  DRAWING: 'drawing',
  LIVE_CURSOR: 'liveCursor',
  ZOOM: 'zoom',
  DND: 'dnd',
  TIPTAP_EDITOR: 'tiptapEditor',
  SHARE_EXTENSION: 'shareExtension',
  TOAST: 'toast',
  ONBOARDING: 'onboarding',
  MOBILE: 'mobile',
  /** Has no button: it is switched, and given its layout, from the console. */
  DOCUMENT_MODE: 'documentMode',
} as const;
export type DebugToolName = (typeof DEBUG_TOOLS)[keyof typeof DEBUG_TOOLS];

import {
  DEBUG_TOOL_TOGGLE,
  DEBUG_TOOL_UPDATE,
  DEBUG_TOOLBAR_SET_ENABLED,
  DebugSettingName,
  type DebugToolName,
  type DOCUMENT_MODE_CALCULATION,
  ENABLE_DEBUG_TOOLS,
} from './debugConstants.ts';
import { enableDebug, setDebugValue } from './debugUtil.ts';
import type { DocumentModeLayout } from './overlays/documentModeLayout.ts';

// These two also change the debug settings, for those who read them without the store.
export function enableDebugTools() {
  enableDebug();
  return { type: ENABLE_DEBUG_TOOLS } as const;
}

export function setDebugToolbarEnabled(enabled: boolean) {
  if (enabled) enableDebug();
  setDebugValue(DebugSettingName.TOOLBAR, enabled);
  return { type: DEBUG_TOOLBAR_SET_ENABLED, enabled } as const;
}

export const toggleDebugTool = (toggle: { toolName: DebugToolName; enabled: boolean }) =>
  ({ type: DEBUG_TOOL_TOGGLE, ...toggle }) as const;

/** Without properties it only stamps the tool, which redraws the views that follow its `lastUpdateTimestamp`. */
export const updateDebugTool = (update: { toolName: DebugToolName; [property: string]: boolean | string }) =>
  ({ ...update, type: DEBUG_TOOL_UPDATE }) as const;

export type DebugAction =
  | ReturnType<
      typeof enableDebugTools | typeof setDebugToolbarEnabled | typeof toggleDebugTool | typeof updateDebugTool
    >
  | { type: typeof DOCUMENT_MODE_CALCULATION; result: DocumentModeLayout };

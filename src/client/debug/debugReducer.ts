import { omit } from 'es-toolkit';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { DebugAction } from './debugActions.ts';
import {
  DEBUG_TOOL_TOGGLE,
  DEBUG_TOOL_UPDATE,
  DEBUG_TOOLBAR_SET_ENABLED,
  type DebugToolName,
  DOCUMENT_MODE_CALCULATION,
  ENABLE_DEBUG_TOOLS,
} from './debugConstants.ts';
import type { DocumentModeLayout } from './overlays/documentModeLayout.ts';

export type DebugToolProperties = Partial<Record<string, boolean | number | string>>;

/** Empty while debugging is off. */
type DebugState = {
  enabled?: true;
  toolbar?: boolean;
  enabledTools?: Partial<Record<DebugToolName, boolean>>;
  /** The tools' properties stay in force when their tool is switched off. */
  tools?: Partial<Record<DebugToolName, DebugToolProperties>>;
  documentModeLayout?: DocumentModeLayout;
};

export function debugReducer(state: DebugState = {}, action: DebugAction): DebugState {
  if (action.type === ENABLE_DEBUG_TOOLS) return { ...state, enabled: true };
  if (action.type === DEBUG_TOOLBAR_SET_ENABLED && (action.enabled || state.enabled)) {
    return { ...state, enabled: true, toolbar: action.enabled };
  }
  if (!state.enabled) return state;

  switch (action.type) {
    case DEBUG_TOOL_TOGGLE:
      return { ...state, enabledTools: { ...state.enabledTools, [action.toolName]: action.enabled } };
    case DEBUG_TOOL_UPDATE: {
      const { toolName, ...fields } = action;
      const changes = omit<DebugToolProperties, string>(fields, ['type', 'user']);
      const properties = { ...state.tools?.[toolName], lastUpdateTimestamp: getCurrentTime(), ...changes };
      return { ...state, tools: { ...state.tools, [toolName]: properties } };
    }
    case DOCUMENT_MODE_CALCULATION:
      return { ...state, documentModeLayout: action.result };
    default:
      return state;
  }
}

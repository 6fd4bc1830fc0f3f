import type { RootState } from '../store/storeTypes.ts';
import type { DebugToolName } from './debugConstants.ts';

const getDebugState = (state: RootState) => state.get('debug');

export const isDebugEnabledSelector = (state: RootState) => Boolean(getDebugState(state).enabled);
export const isDebugToolbarEnabledSelector = (state: RootState) => Boolean(getDebugState(state).toolbar);
export const getDocumentModeLayout = (state: RootState) => getDebugState(state).documentModeLayout;

export const isDebugToolbarToolEnabled = (toolName: DebugToolName) => (state: RootState) =>
  Boolean(getDebugState(state).enabledTools?.[toolName]);

export const debugToolProperties = (toolName: DebugToolName) => (state: RootState) =>
  getDebugState(state).tools?.[toolName];

/** Whether that switch of the tool is on. */
export const debugToolProperty = (toolName: DebugToolName, name: string) => (state: RootState) =>
  Boolean(debugToolProperties(toolName)(state)?.[name]);

import type { EditorState } from 'draft-js';
import { omit } from 'es-toolkit';
import { useSyncExternalStore } from 'react';
import { applyMiddleware, combineReducers, legacy_createStore, type Middleware } from 'redux';
import { isGlobalDebugEnabled } from '#client/debug/debugUtil.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import { getStoreLogMiddleware } from '#client/logger/storeLogging.ts';
import { addStateToWindowMiddleware } from '#client/store/addStateToWindowMiddleware.ts';
import { updateSelectionBlockMetadata } from '../customRichUtils/blocks.ts';
import type { EditorAction } from './editorActions.ts';
import {
  handleColorStyleCommand,
  handleEntityChange,
  handleEntityRemoval,
  handleStyleCommand,
} from './editorCommands.ts';

function editorStateReducer(state: EditorState | null = null, action: EditorAction): EditorState | null {
  if (action.type === 'EDITOR_STATE_CHANGED') return action.editorState;
  if (!state) return state;
  switch (action.type) {
    case 'EDITOR_STYLE_CHANGE':
      return handleStyleCommand(state, action);
    case 'EDITOR_COLOR_STYLE_CHANGE':
      return handleColorStyleCommand(state, action);
    case 'EDITOR_BLOCK_METADATA_UPDATE':
      return updateSelectionBlockMetadata(state, action.metadata);
    case 'EDITOR_ENTITY_CHANGE':
      return handleEntityChange(state, action);
    case 'EDITOR_ENTITY_REMOVE':
      return handleEntityRemoval(state);
    default:
      return state;
  }
}

type EditorContext = Record<string, unknown>;

/** Notes that plugins keep about the text at a selection, for as long as it is being edited. */
function editorContextReducer(state: EditorContext = {}, action: EditorAction): EditorContext {
  switch (action.type) {
    case 'EDITOR_STATE_CHANGED':
      return action.editorState ? state : {};
    case 'EDITOR_CONTEXT_SET':
      return { ...state, [action.contextKey]: action.context };
    case 'EDITOR_CONTEXT_REMOVE':
      return omit(state, [action.contextKey]);
    default:
      return state;
  }
}

function configureEditorStore() {
  const middleware = [
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG_EDITOR),
    ...(isGlobalDebugEnabled() ? [addStateToWindowMiddleware('editor_')] : []),
  ];
  const reducer = combineReducers({ editorState: editorStateReducer, editorContext: editorContextReducer });
  return legacy_createStore(reducer, undefined, applyMiddleware(...(middleware as Middleware[])));
}

/**
 * Holds the state of the one block editor that is being edited, which takes over whatever a command makes of it.
 * It comes with the editor's code, so that a window without such an editor has neither.
 */
export const editorStore = configureEditorStore();

export const getEditorState = () => editorStore.getState().editorState;

export const useActiveEditorState = () => useSyncExternalStore(editorStore.subscribe, getEditorState);

export const getEditorContext = (contextKey: string) => editorStore.getState().editorContext[contextKey];

export function getSelectionEditorContextKey(editorState: EditorState) {
  const selection = editorState.getSelection();
  const anchor = `${selection.getAnchorKey()}:${selection.getAnchorOffset()}`;
  return `${anchor}-${selection.getFocusKey()}:${selection.getFocusOffset()}`;
}

import { applyMiddleware, legacy_createStore, type Middleware } from 'redux';
import { isGlobalDebugEnabled } from '#client/debug/debugUtil.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import { getStoreLogMiddleware } from '#client/logger/storeLogging.ts';
import { addStateToWindowMiddleware } from '#client/store/addStateToWindowMiddleware.ts';
import { rootTiptapEditorStoreReducer } from './activeTiptapEditor.ts';

/** The side store that holds the editor being edited, for whatever acts on the text from outside. */
export function configureTiptapEditorStore() {
  const middleware = [
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG_EDITOR),
    ...(isGlobalDebugEnabled() ? [addStateToWindowMiddleware('tipap_editor_')] : []),
  ];
  return legacy_createStore(rootTiptapEditorStoreReducer, applyMiddleware(...(middleware as Middleware[])));
}

export type TiptapEditorStore = ReturnType<typeof configureTiptapEditorStore>;

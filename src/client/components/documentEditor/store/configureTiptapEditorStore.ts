import { applyMiddleware, legacy_createStore, type Middleware } from 'redux';
import { isGlobalDebugEnabled } from '../../../debug/debugUtil.ts';
import { addStateToWindowMiddleware } from '../../../store/addStateToWindowMiddleware.ts';
import { rootTiptapEditorStoreReducer } from './activeTiptapEditor.ts';

/** The side store that holds the editor being edited, for whatever acts on the text from outside. */
export function configureTiptapEditorStore() {
  const middleware = isGlobalDebugEnabled() ? [addStateToWindowMiddleware('tipap_editor_') as Middleware] : [];
  return legacy_createStore(rootTiptapEditorStoreReducer, applyMiddleware(...middleware));
}

export type TiptapEditorStore = ReturnType<typeof configureTiptapEditorStore>;

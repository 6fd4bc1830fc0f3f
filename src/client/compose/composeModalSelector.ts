import { getModalSlice } from '../components/modal/modalSelector.ts';
import type { RootState } from '../store/storeTypes.ts';

export const getRecipients = (state: RootState) => getModalSlice(state).get('compose').get('recipients');
export const getComposeModalEditorState = (state: RootState) => getModalSlice(state).get('compose').get('editorState');

import type { RootState } from '../../store/storeTypes.ts';

const getClipboard = (state: RootState) => state.get('local').get('clipboard');

export const getClipboardSave = (state: RootState) => getClipboard(state).get('save');
export const getClipboardPasteCount = (state: RootState) => getClipboard(state).get('pasteCount');
export const getClipboardLastEditedTimestamp = (state: RootState) => getClipboard(state).get('timestamp');
export const getClipboardLastTransactionId = (state: RootState) => getClipboard(state).get('lastTransactionId') ?? 0;
export const getClipboardCutIds = (state: RootState) => getClipboard(state).get('cutIds');
export const getHasPendingCut = (state: RootState) => !getClipboardCutIds(state).isEmpty();

export const getIsElementClipboardCutSelector = (state: RootState, { elementId }: { elementId: string }) =>
  getClipboardCutIds(state).has(elementId);

import { localElementsReducer } from '../element/local/localElementsReducer.ts';
import { combineSlices } from '../store/combineSlices.ts';
import { clipboardReducer } from '../workspace/clipboard/clipboardReducer.ts';
import { boardEditorsReducer } from '../workspace/header/currentBoardHeader/sharing/editors/boardEditorsReducer.ts';
import { publishedBoardViewersReducer } from '../workspace/header/currentBoardHeader/sharing/viewers/publishedBoardViewersReducer.ts';

/** State that never leaves this client. */
export const localReducer = combineSlices({
  elements: localElementsReducer,
  clipboard: clipboardReducer,
  boardEditors: boardEditorsReducer,
  publishedBoardViewers: publishedBoardViewersReducer,
});

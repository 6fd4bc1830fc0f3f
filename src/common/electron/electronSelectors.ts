import { propIn } from '../utils/immutableHelper.ts';
import type { CloseMessage } from './electronActions.ts';

/** A web page has no such switch and leaves spelling to the browser. */
export const getSpellCheckStatus = (state: object) => propIn<boolean>(['app', 'electron', 'spellCheck'], state) ?? true;

export const getElectronCloseMessage = (state: object) =>
  propIn<CloseMessage>(['app', 'electron', 'closeMessage'], state);

import type { ElementLocation } from '#common/elements/elementModel.ts';
import { DataTransferType } from '#common/media/mimeTypeConstants.ts';
import { pasteOrTell } from '../../components/error/pasteOrTell.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getClipboardSave } from './clipboardSelectors.ts';
import type { PastedData } from './pasteActions.ts';
import { pasteElements } from './pasteElements.ts';

/** The browser may ask the user first, and fails when that is refused. */
async function readSystemClipboard(): Promise<PastedData> {
  const data: PastedData = { payload: '', html: '', text: '', files: [] };
  for (const item of await navigator.clipboard.read()) {
    for (const type of item.types) {
      const blob = await item.getType(type);
      if (type === DataTransferType.HTML) data.html = await blob.text();
      if (type === DataTransferType.PLAIN_TEXT) data.text = await blob.text();
      if (type.startsWith('image/')) data.files.push(new File([blob], 'image.png', { type }));
    }
  }
  return data;
}

/** Without a safe connection, a page cannot read what other programs have copied. */
export const canPasteFromMenu = (state: RootState) =>
  Boolean(getClipboardSave(state) || globalThis.navigator?.clipboard?.read);

const toComparable = (text: string) => text.replaceAll('\r', '').trim();

/** A page may read only the text that went along with copied elements, so that tells whether they are still there. */
const isCopyOfElements = ({ text, files }: PastedData, systemText: string) =>
  files.length === 0 && toComparable(text) === toComparable(systemText);

/** Pastes whatever was copied last, in this window or elsewhere: on a phone there is no key for it. */
export const pasteFromMenu = (location?: ElementLocation) =>
  pasteOrTell(async (dispatch, getState) => {
    const save = getClipboardSave(getState());
    const isOnlyHere = save && save.systemText === undefined;
    const data = isOnlyHere ? undefined : await readSystemClipboard().catch(() => undefined);
    if (save && (!data || isCopyOfElements(data, save.systemText ?? '')))
      return unlessRefused(() => dispatch(pasteElements({ location })));

    const { pasteData } = await loadOnceServed(() => import('./pasteActions.ts'));
    if (data) await dispatch(pasteData(data, location));
  });

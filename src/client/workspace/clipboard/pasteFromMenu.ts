import { attempt } from 'es-toolkit';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { DataTransferType } from '#common/media/mimeTypeConstants.ts';
import { canWrite, type PermissionValue } from '#common/permissions/permissionUtil.ts';
import { pasteOrTell } from '../../components/error/pasteOrTell.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { localStorageService } from '../../utils/services/localStorage/localStorage.ts';
import { loadForStep } from '../../utils/undoRedo/comingSteps.ts';
import { LAST_SAVE_KEY } from './clipboardConstants.ts';
import { getClipboardSave } from './clipboardSelectors.ts';
import type { PastedData } from './pasteActions.ts';
import { pasteElements } from './pasteElements.ts';

/** Whether the page may not even ask for what other programs have copied. */
async function isClipboardClosed() {
  if (!navigator.clipboard?.read) return true;
  // Only Chromium knows this permission.
  const permission = await navigator.permissions?.query({ name: 'clipboard-read' as PermissionName }).catch(() => null);
  return permission?.state === 'denied';
}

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

export function canPasteFromMenu(state: RootState, permissions: PermissionValue) {
  const save = getClipboardSave(state);
  // Without a safe connection, a page cannot read what other programs have copied.
  if (canWrite(permissions)) return Boolean(save || globalThis.navigator?.clipboard?.read);
  return save?.elements.some((element) => validateElementTypeEditPermission(permissions, element)) ?? false;
}

const toComparable = (text: string) => text.replaceAll('\r', '').trim();

/** A page may read only the text that went along with copied elements, so that tells whether they are still there. */
const isCopyOfElements = ({ text, files }: PastedData, systemText: string) =>
  files.length === 0 && toComparable(text) === toComparable(systemText);

/**
 * What another tab has saved since, if that is still on the clipboard. Its markup names it, but so may that of a mail into
 * which it was pasted: the text must be the same, too.
 */
function findOthersPayload(data: PastedData, ownSaveId?: string): string {
  const [, last] = attempt(() => JSON.parse(localStorageService.getItem(LAST_SAVE_KEY) ?? ''));
  const isTheirs = last?.saveId && last.saveId !== ownSaveId && data.html.includes(last.saveId);
  return isTheirs && isCopyOfElements(data, last.text) ? last.payload : '';
}

/** Pastes whatever was copied last, in this window or elsewhere: on a phone there is no key for it. */
export const pasteFromMenu = (location?: ElementLocation) =>
  pasteOrTell(async (dispatch, getState) => {
    const save = getClipboardSave(getState());
    const isOnlyHere = save && save.systemText === undefined;
    const [isClosed, data] = isOnlyHere
      ? [true]
      : await Promise.all([isClipboardClosed(), readSystemClipboard().catch(() => undefined)]);
    const payload = data ? findOthersPayload(data, save?.saveId) : '';
    if (save && !payload && (data ? isCopyOfElements(data, save.systemText ?? '') : isClosed))
      return unlessRefused(() => dispatch(pasteElements({ location })));

    // Whoever turns down the browser's question wants nothing pasted.
    if (!data) return;
    const { pasteData } = await loadForStep(() => import('./pasteActions.ts'));
    await dispatch(pasteData({ ...data, payload }, { location }));
  });

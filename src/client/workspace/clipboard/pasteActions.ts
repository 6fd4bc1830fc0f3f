import { createInlineNodes } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { type JsonContent, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { getDefaultCanvasElementSize } from '../../canvas/layout/defaultElementSize.ts';
import { revealOnceDrawn } from '../../canvas/scroll/revealOnCanvas.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { createAndEditElement } from '../../element/actions/elementEditActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { addFiles } from '../../element/attachments/addFiles.ts';
import type { FileCreation } from '../../element/attachments/createFileElements.ts';
import { getSizeInRows } from '../../element/attachments/layOutInRows.ts';
import { selectOnceAdded } from '../../element/attachments/selectOnceAdded.ts';
import { isOutOfSight } from '../../element/dnd/elementDropActions.ts';
import { getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { hasCellToTypeInto } from '../../element/table/tableSelector.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { dataUriToFile } from '../../utils/dataUriUtils.ts';
import { trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { beforeStep } from '../../utils/undoRedo/comingSteps.ts';
import { getFocusPermissions } from '../rootList/rootListSelector.ts';
import { endReplacedCut, saveToClipboard } from './clipboardActions.ts';
import { PENDING_CUT_KEY } from './clipboardConstants.ts';
import { parseClipboardPayload } from './clipboardPayload.ts';
import { getClipboardSave } from './clipboardSelectors.ts';
import { pasteElements } from './pasteElements.ts';
import { getPasteLocations, keepOnScreen } from './pastePlacement.ts';

/** What a paste event held. The event itself gives nothing once it is over. */
export type PastedData = { payload: string; html: string; text: string; files: File[] };

const pastePayload =
  ({ payload, text }: PastedData, location?: ElementLocation): AppThunk =>
  (dispatch, getState) => {
    // What this window has copied is in its store, however long it is.
    const own = getClipboardSave(getState());
    if (!own || !payload.includes(own.saveId)) {
      const save = parseClipboardPayload(payload);
      if (!save) return;
      dispatch(saveToClipboard({ ...save, systemText: text }, -1));
    }
    dispatch(pasteElements({ location }));
  };

const toParagraphs = (text: string): JsonContent => ({
  type: JsonNodeType.doc,
  content: text
    .trim()
    .split(/\r\n?|\n/)
    .map((line) => ({ type: JsonNodeType.paragraph, ...(line && { content: createInlineNodes(line) }) })),
});

const importMarkdown = () => import('#common/documentEditor/conversion/convertMarkdown.ts');

type Texts = Pick<PastedData, 'html' | 'text'>;

async function toTextContent({ html, text }: Texts) {
  const formatted = html
    ? (await loadOnceServed(() => import('./parsePastedHtml.ts'))).parsePastedHtml(html)
    : (await loadOnceServed(importMarkdown)).convertMarkdownToTiptapContent(text);
  return [formatted, toParagraphs(text)].find(doesEditorJsonHaveText) || undefined;
}

/** A bare name such as "notes.md" could be a host, but is more often a word. */
async function toElement(texts: Texts, state: RootState) {
  const table =
    texts.html.includes('<table') &&
    (await loadOnceServed(() => import('./parsePastedTable.ts'))).parsePastedTable(texts, state);
  if (table) return { elementType: ElementType.TABLE_TYPE, content: table };

  const url = /^\s*(https?:\/\/|www\.)/i.test(texts.text) && toLinkUrl(texts.text);
  if (url) return { elementType: ElementType.LINK_TYPE, content: { url } };
  const textContent = await toTextContent(texts);
  const errorNoticeId = table === null ? ELEMENT_ERROR.TABLE_TOO_LARGE : undefined;
  return textContent && { elementType: ElementType.CARD_TYPE, content: { textContent }, errorNoticeId };
}

/** Makes a table of copied cells, a link of an address and a note of any other text. Without a location, in view. */
export const pasteText =
  (texts: Texts, givenLocation?: ElementLocation): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Dragged out of the results of a search, a picture may come as nothing but an address that holds it.
    const picture = texts.text.startsWith('data:image/') && (await beforeStep(dataUriToFile(texts.text, 'image')));
    if (picture) return dispatch(pasteFiles([picture], givenLocation));

    const pasted = await beforeStep(toElement(texts, getState()));
    if (!pasted) return;
    const { errorNoticeId, ...element } = pasted;
    const location = givenLocation
      ? dispatch(keepOnScreen(givenLocation, getDefaultCanvasElementSize(element).width))
      : dispatch(getPasteLocations({ elements: [element] }))[0];
    if (!location) return;
    const select = !isOutOfSight(getState(), location);
    unlessRefused(() => {
      const id = dispatch(createAndEditElement({ ...element, location, select, edit: false }));
      dispatch(revealOnceDrawn([id]));
    });
    if (errorNoticeId) dispatch(openErrorNotice({ errorNoticeId }));
  };

const pasteFiles =
  (files: File[], givenLocation?: ElementLocation): AppThunk<Promise<void>> =>
  (dispatch) => {
    const location = givenLocation && dispatch(keepOnScreen(givenLocation, ELEMENT_DEFAULT_WIDTH));
    const findPlace: FileCreation['location'] = (elements) =>
      dispatch(getPasteLocations({ elements, room: getSizeInRows(elements.map(({ size }) => size)) }))[0];
    return dispatch(addFiles({ files, location: location ?? findPlace, onCreate: dispatch(selectOnceAdded()) }));
  };

export const pasteData =
  (data: PastedData, menu?: { location?: ElementLocation }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const location = menu?.location;
    dispatch(endReplacedCut(data.payload));
    // What another tab has cut shows there again: something else is pasted, or a menu finds no more of it than its text.
    if (!data.payload) trySetLocalStorageItem(PENDING_CUT_KEY, '');
    // Of elements, those are pasted that the user may add: to a drawing, the right to comment is enough.
    if (data.payload) return unlessRefused(() => dispatch(pastePayload(data, location)));
    if (!canWrite(getFocusPermissions(getState()))) return;

    // Word processors add a picture of the copied text, and browsers the markup of a copied picture.
    const isFormattedText = data.html && data.text.trim() && !data.html.includes('<img');
    if (data.files.length > 0 && !isFormattedText) return dispatch(pasteFiles(data.files, location));

    const pasteBeside = () => dispatch(pasteText(data, location));
    // A menu may have been opened at another cell than the one that was clicked.
    const tableId = !menu && hasCellToTypeInto(getState()) && getSingleSelectedElementId(getState());
    if (!tableId) return pasteBeside();
    const { pasteIntoTable } = await beforeStep(loadOnceServed(() => import('./parsePastedTable.ts')));
    await dispatch(pasteIntoTable(tableId, data, pasteBeside));
  };

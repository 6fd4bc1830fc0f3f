import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { isTiptapContent, type RichText } from '#common/documentEditor/getEditorType.ts';
import { type JsonContent, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { appendPlainText } from '#common/documentEditor/jsonContentEdits.ts';
import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { DOCUMENT_DEFAULT_TITLE, DOCUMENT_TITLE_CHAR_LIMIT } from '#common/documents/documentConstants.ts';
import type { ElementDiffUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DIFF_UPDATE, ELEMENT_DISPLAY_MODES } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import {
  getDisplayMode,
  getLinkedElementId,
  getTextContent,
  getTitle,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard, isDocument } from '#common/elements/utils/elementTypeUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { getContentDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { cutText, truncate } from '#common/utils/stringUtil.ts';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getIsFeatureEnabledForCurrentUser } from '../../user/currentUserSelector.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { getChangeFlags } from '../actions/changeFlags.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { setElementType, updateElement } from '../actions/elementUpdateActions.ts';
import { finishCurrentEditing } from '../editing/currentlyEditingActions.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { getElement, getElements } from '../selectors/elementSelector.ts';

const getIsDiffSyncingEnabled = getIsFeatureEnabledForCurrentUser(ExperimentId.documentDiffSyncing);

/** Saves the text. With diff syncing only the changed blocks travel, but a first text goes whole. */
export const saveDocumentText =
  (id: string, textContent: RichText, transactionId?: number): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const stored = getTextContent(getElement(elements, getLinkedElementId(elements.get(id))));
    if (!getIsDiffSyncingEnabled(getState()) || !isTiptapContent(stored) || !isTiptapContent(textContent)) {
      return void dispatch(updateElement({ id, changes: { textContent }, transactionId }));
    }

    const diff = getContentDiff(stored, textContent);
    if (!diff) return;
    dispatch<ElementDiffUpdateAction>({
      type: ELEMENT_DIFF_UPDATE,
      id,
      changes: { textContent: diff },
      wholeText: textContent,
      wholeTextBases: getTextBases({ textContent }, () => stored),
      ...getChangeFlags({ transactionId }),
    });
  };

/** Saves what was typed before the title had an editor. */
export const enterDocumentTitle =
  (id: string, typed: string): AppThunk =>
  (dispatch) => {
    const title = cutText(typed.replace(/[\n\t]/g, ' ').trim(), DOCUMENT_TITLE_CHAR_LIMIT);
    if (title) dispatch(updateElement({ id, changes: { title } }));
  };

/** Saves what was typed before the document had opened. */
export const enterDocumentText =
  (id: string, typed: string): AppThunk =>
  (dispatch, getState) => {
    const stored = toTiptapContent(getTextContent(getElements(getState()).get(id)));
    dispatch(saveDocumentText(id, appendPlainText(stored, typed)));
  };

function getTitleFromText(element: MaybeElement) {
  const [firstLine] = getEditorJsonText(getTextContent(element)).split('\n');
  return truncate(firstLine.trim(), DOCUMENT_TITLE_CHAR_LIMIT) || DOCUMENT_DEFAULT_TITLE;
}

/** Makes documents of notes, each with the first line as its title. The first title can be typed over at once. */
export const convertElementsToDocument =
  (ids: string[], { isSuggested = false } = {}): AppThunk =>
  (dispatch, getState) => {
    dispatch(saveActiveEditor());
    const transactionId = getNewTransactionId();
    const elements = getElements(getState());
    const noteIds = ids.filter((id) => isCard(elements.get(id)));

    for (const id of noteIds) {
      const note = elements.get(id);
      const displayMode = getDisplayMode(note) ?? ELEMENT_DISPLAY_MODES.ICON_VIEW;
      // A note has a title only if somebody was still entering it when the document became a note.
      const changes = {
        title: getTitle(note) || getTitleFromText(note),
        displayMode,
        ...(isSuggested && { [ELEMENT_FEATURES.DOCUMENT]: { enabled: true, suggestionAck: true } }),
      };
      dispatch(setElementType({ id, elementType: ElementType.DOCUMENT_TYPE, changes, transactionId }));
    }
    if (noteIds.length > 0) dispatch(editElement({ id: noteIds[0], transactionId }));
  };

/** The text of the note that a document becomes. A title that says more than its first line becomes its heading. */
function getTextWithTitle(document: MaybeElement): JsonContent {
  const text = toTiptapContent(getTextContent(document));
  const title = getTitle(document);
  if (!title || title === DOCUMENT_DEFAULT_TITLE || title === getTitleFromText(document)) return text;

  const content = [{ type: JsonNodeType.text, text: title }];
  return { ...text, content: [{ type: JsonNodeType.heading, attrs: { level: 1 }, content }, ...text.content] };
}

export const convertDocumentsToNotes =
  (ids: string[]): AppThunk =>
  (dispatch, getState) => {
    dispatch(finishCurrentEditing());
    const transactionId = getNewTransactionId();
    const elements = getElements(getState());

    for (const id of ids.filter((each) => isDocument(elements.get(each)))) {
      const changes = {
        textContent: getTextWithTitle(elements.get(id)),
        title: null,
        displayMode: null,
        // The suggestion is marked as answered: else the long note would at once ask to be a document again.
        [ELEMENT_FEATURES.DOCUMENT]: { suggestionAck: true },
      };
      dispatch(setElementType({ id, elementType: ElementType.CARD_TYPE, changes, transactionId }));
    }
  };

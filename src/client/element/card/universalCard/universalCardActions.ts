import { saveActiveEditor } from '#client/components/documentEditor/store/activeEditorActions.ts';
import { loadOnceServed } from '#client/routing/loadOnceServed.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { getNewTransactionId } from '#client/utils/undoRedo/undoRedoTransactionManager.ts';
import { getPreferredColorDisplay } from '#client/workspace/toolbar/components/selectionTools/colorDisplayTool/colorDisplayActions.ts';
import { COLOR_SWATCH_DEFAULT_WIDTH_GRID } from '#common/colorSwatches/colorSwatchesConstants.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getHasClones, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard } from '#common/elements/utils/elementTypeUtils.ts';
import { createNewElement } from '../../actions/elementCreateActions.ts';
import { editElement } from '../../actions/elementEditActions.ts';
import { setElementType } from '../../actions/elementUpdateActions.ts';
import { unlessRefused } from '../../actions/RefusedEditError.ts';
import { DEFAULT_SWATCH_SIZE } from '../../colorSwatch/colorSwatchSize.ts';
import { finishEditingElement } from '../../editing/currentlyEditingActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { NO_HEIGHT_LIMITS } from '../cardSizeUtil.ts';
import { type ConversionKind, findConversion } from './universalCardText.ts';

/** What the stored note could become. A note with synced copies stays a note. */
function getStoredConversion(state: RootState, id: string) {
  const elements = getElements(state);
  const note = elements.get(id);
  if (!isCard(note) || getHasClones(note) || isElementInTrash(elements, id)) return undefined;
  return findConversion(toTiptapContent(getTextContent(note)));
}

/** Makes another element of a note, with its place, lines and comments. One undo gives the note back, with its text. */
const switchType =
  (id: string, elementType: ElementType, content: ElementChanges, transactionId = getNewTransactionId()): AppThunk =>
  (dispatch) => {
    dispatch(finishEditingElement(id));
    const changes = { textContent: null, background: null, transparent: null, ...NO_HEIGHT_LIMITS, ...content };
    dispatch(setElementType({ id, elementType, changes, transactionId }));
  };

const switchToTaskListElement =
  (listId: string, tickBox: string): AppThunk =>
  (dispatch) => {
    const transactionId = getNewTransactionId();
    dispatch(switchType(listId, ElementType.TASK_LIST_TYPE, {}, transactionId));
    const id = dispatch(
      createNewElement({
        elementType: ElementType.TASK_TYPE,
        content: { isComplete: tickBox.includes('x') },
        location: buildListLocation({ listId }),
        transactionId,
      }),
    );
    dispatch(editElement({ id, transactionId }));
  };

const switchToSwatchElement =
  (id: string, text: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { getColorSwatchContent } = await loadOnceServed(() => import('../../colorSwatch/colorSwatchNaming.ts'));
    // The typing may have gone on meanwhile.
    dispatch(saveActiveEditor());
    if (getStoredConversion(getState(), id)?.text !== text) return;

    const content = getColorSwatchContent(text, getPreferredColorDisplay(getState()));
    const size = { width: COLOR_SWATCH_DEFAULT_WIDTH_GRID, media: DEFAULT_SWATCH_SIZE };
    dispatch(switchType(id, ElementType.COLOR_SWATCH_TYPE, { ...content, ...size, originalText: text }));
  };

/** Turns a note whose whole text is an address, a colour or a tick box into that element. Answers whether it will. */
export const attemptUniversalCardConversion =
  (id: string, kinds: readonly ConversionKind[]): AppThunk<boolean> =>
  (dispatch, getState) => {
    const conversion = getStoredConversion(getState(), id);
    if (!conversion || !kinds.includes(conversion.kind)) return false;

    const { kind, text } = conversion;
    // Only a to-do list has room for keys that still wait to be replayed.
    if (typingBufferSingleton.hasChars() && kind !== 'taskList') return false;
    // The conversion waits until the editor has handled its key: the editor goes with the note.
    queueMicrotask(() => {
      if (kind === 'link') dispatch(switchType(id, ElementType.LINK_TYPE, { url: text }));
      else if (kind === 'swatch') dispatch(switchToSwatchElement(id, text));
      else unlessRefused(() => dispatch(switchToTaskListElement(id, text)));
    });
    return true;
  };

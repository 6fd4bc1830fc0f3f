import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { createAndEditElement } from '../element/actions/elementEditActions.ts';
import { unlessRefused } from '../element/actions/RefusedEditError.ts';
import { createNewTaskList } from '../element/taskList/taskCreationActions.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { navigateToBoard } from '../routing/navigationActions.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getCurrentUserQuickNotesRootId } from '../user/currentUserSelector.ts';
import type { NativeBridge } from './nativeListeners.ts';

const KEYBOARD_DELAY = 500;

export const navigateToMobileQuickNotes = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentUserQuickNotesRootId(getState());
  if (!boardId) return;
  if (boardId !== getCurrentBoardId(getState())) return dispatch(navigateToBoard({ boardId }));

  void getNativePlugin('NavigationPlugin')?.onQuicknotesNavigation();
  document.querySelector('.MobilePageBody')?.scrollTo({ top: 0 });
};

const createAndEditNewQuickNoteElement =
  (type: string): AppThunk =>
  (dispatch, getState) => {
    const listId = getCurrentUserQuickNotesRootId(getState());
    if (!listId) return;

    const location = buildListLocation({ listId });
    const elementType = type === 'image' ? ElementType.IMAGE_TYPE : ElementType.CARD_TYPE;
    if (type === 'todo') dispatch(createNewTaskList({ location }));
    else dispatch(createAndEditElement({ elementType, location }));

    // The app is asked for the keyboard: no touch on the page led here, so the focus alone would not raise it.
    if (type !== 'image') setTimeout(() => getNativePlugin('Keyboard')?.show(), KEYBOARD_DELAY);
  };

export const attachQuickAdd: NativeBridge = ({ dispatch }) => [
  getNativePlugin('ElementActionsPlugin')?.addListener('createNewQuicknoteElement', ({ type }) =>
    unlessRefused(() => dispatch(createAndEditNewQuickNoteElement(type.toLowerCase()))),
  ),
];

export const attachNavigation: NativeBridge = ({ dispatch }) => {
  const plugin = getNativePlugin('NavigationPlugin');
  return [
    plugin?.addListener('navigate', ({ boardId, source }) =>
      dispatch(navigateToBoard({ boardId, navigationSource: source })),
    ),
    plugin?.addListener('navigateToQuicknotes', () => dispatch(navigateToMobileQuickNotes())),
  ];
};

import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getColor, getElementId, getIcon, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { TITLE_ICON_QUERY } from '#common/icons/iconConstants.ts';
import { normaliseTitle } from '#common/utils/stringUtil.ts';
import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import { searchForIcon } from '../../components/elementIcon/elementIconService.ts';
import { getAcronyms, makeStringIconDef } from '../../components/elementIcon/elementIconUtils.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { iconSearchCompleted, iconSearchFailed, iconSearchStarted } from '../actions/elementIconActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { elementGraphDataSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { isUpdatingDefaultTitle, pickRareColor, pickUnusedIcon } from './boardActionsUtil.ts';

const ICON_CANDIDATE_COUNT = 5;

type TitleChange = { id: string; title: string; transactionId: number };

/** The tiles that are seen together with this one. */
function getNeighbours(state: RootState, id: string) {
  const { boardVisibleElementGraph, elementIdToAncestorBoardIdMap } = elementGraphDataSelector(state);
  const ids = boardVisibleElementGraph[elementIdToAncestorBoardIdMap[id] ?? ''] ?? [];
  return ids.map((neighbourId) => getElements(state).get(neighbourId)).filter((element) => isBoardLike(element));
}

/** Chooses a picture that fits the title; its letters where there is none, or the service is away. */
const chooseIcon =
  ({ id, title, transactionId }: TitleChange): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(iconSearchStarted(id));
    const answer = await searchForIcon(title, ICON_CANDIDATE_COUNT, TITLE_ICON_QUERY).catch(() => undefined);
    dispatch(answer ? iconSearchCompleted(id) : iconSearchFailed(id));

    // The naming may have been undone meanwhile, or the column be a column again, or an icon chosen by hand.
    const board = getElements(getState()).get(id);
    if (!isBoardLike(board) || getTitle(board) !== title || getIcon(board)) return;

    const letterIcons = getAcronyms(title).map((letters) => makeStringIconDef(letters));
    const icon = pickUnusedIcon([...(answer?.data.icons ?? []), ...letterIcons], getNeighbours(getState(), id));
    if (icon) dispatch(updateElement({ id, changes: { icon }, expected: { changes: { icon: null } }, transactionId }));
    if (icon) withAnalytics(({ events }) => events.boardIconSet({ boardId: id, icon, setMode: 'board_create' }));
  };

/** Gives a board its first title and, in the same undo step, a colour and an icon that set it apart. Never rejects. */
export const initializeBoard =
  ({ id, title, transactionId }: TitleChange): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const board = getElements(getState()).get(id);
    // A column that becomes a board keeps its title, which somebody may be changing at this moment.
    if (title !== getTitle(board)) dispatch(updateElement({ id, changes: { title }, transactionId }));
    const color = getColor(board) ? undefined : pickRareColor(getNeighbours(getState(), id));
    const expected = { changes: { color: null } };
    if (color) dispatch(updateElement({ id, changes: { color }, expected, transactionId }));
    return dispatch(chooseIcon({ id, title, transactionId }));
  };

/** Renames a board. `element` is the record as it is shown: for an alias, the rendered one. */
export const renameBoard =
  ({ element, transactionId, ...edit }: Omit<TitleChange, 'id'> & { element: MaybeElement }): AppThunk =>
  (dispatch) => {
    const id = getElementId(element);
    const title = normaliseTitle(edit.title);
    if (!id || title === getTitle(element)) return;

    const isFirstTitle = !getIcon(element) && isUpdatingDefaultTitle(getTitle(element), title);
    if (isFirstTitle) void dispatch(initializeBoard({ id, title, transactionId }));
    else dispatch(updateElement({ id, changes: { title }, transactionId }));
  };

import { getAliasContentFromBoard } from '#common/alias/aliasUtils.ts';
import { DEFAULT_ICON_VIEW_WIDTH } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getLinkedElementId, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { createNewElement } from '../actions/elementCreateActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { selectOnlyElements } from '../selection/selectionActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';

/** The distance from a tile to its new shortcut, in grid units. */
const SHORTCUT_DISTANCE = DEFAULT_ICON_VIEW_WIDTH + 4;

type AliasRequest = {
  boardId: string;
  location: ElementLocation;
  /** The link that opens the board. Everybody who can read the alias can then follow it. */
  permissionId?: string | null;
};

/** Creates an alias and answers its id, unless it was refused. */
export const createAlias =
  ({ boardId, location, permissionId }: AliasRequest): AppThunk<string | undefined> =>
  (dispatch, getState) => {
    const board = getElementByIdSelector(getState(), { elementId: boardId });
    const content = { ...getAliasContentFromBoard(board), linkTo: boardId, permissionId };
    return unlessRefused(() => dispatch(createNewElement({ elementType: ElementType.ALIAS_TYPE, location, content })));
  };

/** The place of a shortcut: on a canvas to the right of the given place, in a list at its end. */
function getPlaceBeside(location: ElementLocation): ElementLocation {
  const { x = 0, y = 0 } = location.position ?? {};
  return { ...location, position: isLocationOnCanvas(location) ? { x: Number(x) + SHORTCUT_DISTANCE, y } : {} };
}

/** Puts an alias beside a tile and selects it. The alias of an alias leads straight to the board. */
export const createShortcut =
  (elementId: string): AppThunk =>
  (dispatch, getState) => {
    const tile = getElementByIdSelector(getState(), { elementId });
    const boardId = getLinkedElementId(tile);
    const location = getLocation(tile);
    if (!boardId || !location) return;

    const { permissionId } = getContent(tile) ?? {};
    const id = dispatch(createAlias({ boardId, permissionId, location: getPlaceBeside(location) }));
    if (id) dispatch(selectOnlyElements({ ids: [id] }));
  };

import type { Action } from '#common/actions/actionTypes.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { MenuTrigger } from '../../components/contextMenu/ContextMenu.tsx';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';

export type OpenMenu = {
  id?: string;
  className?: string;
  kind: 'board' | 'canvas' | 'element';
  /** In the window. */
  position: Point;
  trigger?: MenuTrigger;
  /** On the board, for what the canvas menu creates or pastes. */
  location?: ElementLocation;
};

export type ColorTarget = 'background' | 'selection';

/** What the entries of a menu are worked out from. */
export type MenuContext = Pick<OpenMenu, 'location'> & {
  state: RootState;
  /** Dispatches, and ends quietly when the edit is refused. */
  run: (action: Action | AppThunk<unknown>) => void;
  pickColor: (target: ColorTarget) => void;
};

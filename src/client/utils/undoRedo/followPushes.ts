import type { Map as ImMap, List } from 'immutable';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementMove, ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { isAt } from '#common/elements/utils/expectedElement.ts';
import type { UndoPair } from './undoRedoStackActions.ts';

type Placed = { id?: string; location?: ElementLocation; from?: ElementLocation };
type Placing = Placed & { moves?: Placed[]; updates?: Placed[] };
type Pushes = ReadonlyMap<string | undefined, ElementMove>;

const listPlaced = ({ moves = [], updates = [], ...action }: Placing) => [action, ...moves, ...updates];

function follow<Entry extends Placed>(pushes: Pushes, entry: Entry): Entry {
  const push = pushes.get(entry.id);
  if (!push) return entry;
  const followTo = (place: ElementLocation | undefined) =>
    place && isAt({ location: place }, push.from)
      ? { ...place, position: { ...place.position, y: push.location.position?.y } }
      : place;
  return { ...entry, location: followTo(entry.location), ...(entry.from && { from: followTo(entry.from) }) };
}

function followAction<Recorded extends Action | undefined>(pushes: Pushes, recorded: Recorded): Recorded {
  const action = recorded as Placing | undefined;
  if (!action || !listPlaced(action).some(({ id }) => pushes.has(id))) return recorded;
  const [moves, updates] = [action.moves, action.updates].map((list) => list?.map((entry) => follow(pushes, entry)));
  return { ...follow(pushes, action), ...(moves && { moves }), ...(updates && { updates }) } as unknown as Recorded;
}

/**
 * Somebody else's growing text may push elements that this user has moved. The recorded steps then name the new places: an
 * undo takes an element back only from where its step has put it, and leaves it where others have moved it on purpose.
 * This window's own pushes are recorded with the steps that can be undone, so only those that can be redone follow them.
 */
export function followPushes(transactions: ImMap<number, List<UndoPair>>, action: AppAction, redoStack: List<number>) {
  if (action.isUndo || action.isRedo || !isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI))
    return transactions;
  const pushes = new Map(action.moves.filter(({ autoPush, from }) => autoPush && from).map((move) => [move.id, move]));
  if (pushes.size === 0) return transactions;
  return transactions.map((pairs, id) =>
    action.remote || redoStack.includes(id)
      ? pairs.map((pair) => ({ ...pair, undo: followAction(pushes, pair.undo), redo: followAction(pushes, pair.redo) }))
      : pairs,
  );
}

import { omitBy } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { isColorNaming } from '#common/colorSwatches/isColorNaming.ts';
import { type CommentChangeAction, isCommentChange } from '#common/comments/commentActions.ts';
import { COMMENTS_ADD } from '#common/comments/commentConstants.ts';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { getTextBases, isMergedText } from '#common/documentEditor/merge/textBases.ts';
import type { UnreplayedAction } from '#common/elements/elementActionKinds.ts';
import type {
  ElementAction,
  ElementChanges,
  ElementCreateAction,
  ElementMove,
  ElementMoveAndUpdateAction,
  ElementSetTypeAction,
  ElementUpdate,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCommentWork, getHandWork } from '#common/elements/utils/handWork.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

/** The service merges strokes, too. */
const isMerged = (key: string, value: unknown) => key === 'drawing' || isMergedText(key, value);

const getExpectedChanges = (changes: ElementChanges = {}, opposite: ElementChanges = {}) =>
  omitBy(opposite, (_value, key) => !(key in changes) || (!isColorNaming(changes) && isMerged(key, changes[key])));

function expectUpdate(update: ElementUpdate, opposite?: ElementUpdate): ElementUpdate {
  const isMergedWhole = update.reactionLatest || update.tableEdit;
  const changes = isMergedWhole ? {} : getExpectedChanges(update.changes, opposite?.changes);
  return {
    ...update,
    expected: { changes: { ...update.expected?.changes, ...changes }, location: opposite?.location },
  };
}

/** What a comment says may have changed in another window, and others may have reacted to it. */
const expectComment = (action: CommentChangeAction, opposite: CommentChangeAction) =>
  action.type === COMMENTS_ADD ? action : { ...action, knownWork: getCommentWork(opposite as CommentRecord) };

/**
 * The replayed action with what it expects to find. The window may hold an old copy of the elements: what others have
 * overtaken, the service leaves out.
 */
export function withExpectations(state: RootState, replayed: Action, recorded: Action | undefined) {
  if (isCommentChange(replayed)) return expectComment(replayed, recorded as CommentChangeAction);
  const [action, opposite] = [replayed as ElementAction, recorded as ElementAction | undefined];
  const getElement = (id: string) => getElements(state).get(id);

  switch (action.type) {
    case ELEMENT_CREATE:
      return { ...action, isReturn: true };
    case ELEMENT_DELETE:
      return { ...action, knownWork: getHandWork(opposite as ElementCreateAction), isUndoOrRedo: true };
    case ELEMENT_UPDATE: {
      const { updates } = opposite as ElementUpdateAction;
      const expect = (update: ElementUpdate) =>
        expectUpdate(
          update,
          updates.find(({ id }) => id === update.id),
        );
      return { ...action, updates: action.updates.map(expect) };
    }
    case ELEMENT_MOVE_MULTI: {
      // A deletion that has ended in the trash is undone by a move, too.
      const moves = opposite?.type === ELEMENT_MOVE_MULTI ? opposite.moves : [];
      const locations = new Map(moves.map(({ id, location }) => [id, location]));
      const expect = (move: ElementMove) => ({ ...move, expected: { location: locations.get(move.id) ?? move.from } });
      return { ...action, moves: action.moves.map(expect) };
    }
    case ELEMENT_MOVE_AND_UPDATE: {
      const { changes, location } = opposite as ElementMoveAndUpdateAction;
      return { ...action, expected: { changes: getExpectedChanges(action.changes, changes), location } };
    }
    case ELEMENT_SET_TYPE: {
      const { elementType, changes } = opposite as ElementSetTypeAction;
      const element = getElement(action.id);
      return {
        ...action,
        textBases: getTextBases(action.changes ?? {}, (key) => getContentField(element, key)),
        expected: { elementType, changes: getExpectedChanges(action.changes, changes) },
      };
    }
    case ELEMENT_CONVERT_TO_CLONE:
    case ELEMENT_CONVERT_TO_CLONE_REVERT:
      return action;
    default:
      return action satisfies UnreplayedAction;
  }
}

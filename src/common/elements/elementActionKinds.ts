import { pick } from 'es-toolkit';
import type { Action } from '../actions/actionTypes.ts';
import type { ElementAction, ElementUpdate } from './elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_DUPLICATE_CONTENTS,
  ELEMENT_FORCE_LOAD,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ELEMENT_UPDATE_ACL,
  RICH_TEXT_KEYS,
} from './elementConstants.ts';
import type { ElementContent, ElementId, ElementLocation } from './elementModel.ts';
import { ELEMENTS_RESET_SCORES } from './elementsConstants.ts';
import type { ElementType } from './elementTypes.ts';

type Type = ElementAction['type'];
type Placing = { id: ElementId; location: ElementLocation; elementType?: ElementType };
export type Writing = Pick<ElementUpdate, 'id' | 'changes' | 'tableBase' | 'tableEdit'>;

/**
 * The field that lists what an action does, where that can be several things. Large actions are split along it on their
 * way, and the service counts its entries.
 */
type ListKey<Member> = {
  [Key in keyof Member]-?: Member[Key] extends readonly unknown[] ? Key : never;
}[keyof Member];

/** What must be known of a kind of action. Null: it names none. */
type Kind<Member extends Action> = {
  /** The elements that it changes; null for what is no edit. */
  ids: ((action: Member) => ElementId[]) | null;
  /** Where it puts elements. A line whose ends are dragged stays where it is, though its corner moves. */
  places: ((action: Member) => Placing[]) | null;
  /** What its author may have written. Texts that were there before, as in a change of type, are none of it. */
  texts: ((action: Member) => Writing[]) | null;
  /** The kind of action that undoes it; null for what makes no undo step. */
  takenBackBy: Type | null;
} & ([ListKey<Member>] extends [never] ? object : { list: ListKey<Member> });

const ofOne = ({ id }: { id: ElementId }) => [id];
const idsOf = (entries: { id: ElementId }[]) => entries.flatMap(ofOne);
const itself = <Entry>(action: Entry) => [action];

/** All kinds of element actions. Reducers, and the service's handlers, know what becomes of each. */
const KINDS = {
  [ELEMENT_CREATE]: {
    ids: ofOne,
    places: itself,
    // A title that a new element has is only the usual one.
    texts: ({ id, content }) => [{ id, changes: pick(content ?? {}, RICH_TEXT_KEYS) }],
    takenBackBy: ELEMENT_DELETE,
  },
  [ELEMENT_DELETE]: { ids: ofOne, places: null, texts: null, takenBackBy: ELEMENT_CREATE },
  [ELEMENT_UPDATE]: {
    ids: ({ updates }) => idsOf(updates),
    places: null,
    texts: ({ updates }) => updates,
    takenBackBy: ELEMENT_UPDATE,
    list: 'updates',
  },
  [ELEMENT_DIFF_UPDATE]: {
    ids: ofOne,
    places: null,
    texts: ({ id, wholeText }) => [{ id, changes: { textContent: wholeText as ElementContent['textContent'] } }],
    takenBackBy: ELEMENT_UPDATE,
  },
  [ELEMENT_MOVE_MULTI]: {
    ids: ({ moves }) => idsOf(moves),
    places: ({ moves }) => moves,
    texts: null,
    takenBackBy: ELEMENT_MOVE_MULTI,
    list: 'moves',
  },
  [ELEMENT_MOVE_AND_UPDATE]: { ids: ofOne, places: itself, texts: itself, takenBackBy: ELEMENT_MOVE_AND_UPDATE },
  [ELEMENT_SET_TYPE]: { ids: ofOne, places: null, texts: null, takenBackBy: ELEMENT_SET_TYPE },
  [ELEMENT_CONVERT_TO_CLONE]: {
    ids: ofOne,
    places: null,
    texts: null,
    takenBackBy: ELEMENT_CONVERT_TO_CLONE_REVERT,
  },
  [ELEMENT_CONVERT_TO_CLONE_REVERT]: {
    ids: ({ clonedElementId }) => [clonedElementId],
    places: null,
    texts: null,
    takenBackBy: ELEMENT_CONVERT_TO_CLONE,
  },
  [ELEMENTS_RESET_SCORES]: {
    ids: ({ scores }) => idsOf(scores),
    places: null,
    texts: null,
    takenBackBy: null,
    list: 'scores',
  },
  [ELEMENT_DUPLICATE_CONTENTS]: {
    ids: ({ elements }) => elements.map(({ newElementId }) => newElementId),
    places: null,
    texts: null,
    takenBackBy: null,
    list: 'elements',
  },
  [ELEMENT_FORCE_LOAD]: { ids: null, places: null, texts: null, takenBackBy: null },
  [ELEMENT_UPDATE_ACL]: { ids: null, places: null, texts: null, takenBackBy: null },
} satisfies { [Each in Type]: Kind<Extract<ElementAction, { type: Each }>> };

/** What no undo or redo consists of. */
export type UnreplayedAction = Exclude<ElementAction, { type: NonNullable<(typeof KINDS)[Type]['takenBackBy']> }>;

/** The service asks about unchecked types too, which may be no text. */
const kindsByType = new Map<unknown, Kind<never> & { list?: string }>(Object.entries(KINDS));
const getKind = ({ type }: Action) => kindsByType.get(type);

export const getNamedIds = (action: Action) => getKind(action)?.ids?.(action as never) ?? [];
export const getPlacings = (action: Action) => getKind(action)?.places?.(action as never) ?? [];
export const getWritings = (action: Action) => getKind(action)?.texts?.(action as never) ?? [];
export const getListKey = (action: Action) => getKind(action)?.list;
export const canBeTakenBack = (action: Action) => !!getKind(action)?.takenBackBy;

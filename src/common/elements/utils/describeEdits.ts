import { compact } from 'es-toolkit';
import type { AppAction } from '../../actions/actionTypes.ts';
import { isCommentChange } from '../../comments/commentActions.ts';
import { COMMENTS_DELETE } from '../../comments/commentConstants.ts';
import { getCellNames } from '../../table/tableExcerpt.ts';
import { isEmpty } from '../../utils/immutableHelper.ts';
import { getFieldRules } from '../contentFields.ts';
import type {
  ElementAction,
  ElementDuplicateContentsAction,
  ElementForceLoadAction,
  ElementsResetScoresAction,
  ElementUpdate,
  ElementUpdateAclAction,
} from '../elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '../elementConstants.ts';
import type { ContentKey, ElementContent, ElementId, RichText } from '../elementModel.ts';
import { getContentKeys } from './elementPropertyUtils.ts';

/** What an edit has written into an element, as an undo asks for it. */
export type Edit = {
  id: ElementId;
  /** Names of content fields, unless a silent edit has written them, of cells and strokes, and `PLACE` or `TYPE`. */
  fields: readonly string[];
  /** Whether somebody has put something in: words, files, ticks, other elements. Moving and sizing is none of it. */
  isWork: boolean;
};

export const PLACE = 'place';
export const TYPE = 'type';

export const isBlank = (value: unknown) => !value || (typeof value === 'object' && isEmpty(value));

/** A swatch is there for its colour, which is a record. For all other elements a colour is a matter of looks, and a text. */
const isLook = (key: ContentKey, value: unknown) => key === 'color' && typeof value === 'string';

/**
 * Whether changes put something of people's own into an element. Silent ones, such as the palette of a picture, are
 * added by any window that shows it. Of those, only reactions are somebody's own.
 */
export const holdsWork = (changes: ElementContent = {}, isSilent = false) =>
  getContentKeys(changes).some(
    (key) =>
      getFieldRules(key)?.holds &&
      !isBlank(changes[key]) &&
      !isLook(key, changes[key]) &&
      (!isSilent || key === 'reactions'),
  );

function describeUpdate({ id, cloneId, changes, location, tableEdit }: ElementUpdate, isSilent?: boolean): Edit[] {
  const cells = tableEdit ? getCellNames(tableEdit) : [];
  const fields = compact([...(isSilent ? [] : getContentKeys(changes)), ...cells, location && PLACE]);
  const isWork = holdsWork(changes, isSilent) || !!tableEdit;
  return [{ id, fields, isWork }, ...(cloneId ? [{ id: cloneId, fields: [], isWork }] : [])];
}

/** What somebody else's action has written, as it is told to the windows. */
export function describeEdits(action: AppAction): Edit[] {
  if (isCommentChange(action))
    return [{ id: action.threadId, fields: [action._id], isWork: action.type !== COMMENTS_DELETE }];
  const edit = action as ElementAction;
  switch (edit.type) {
    case ELEMENT_CREATE:
      return [{ id: edit.id, fields: [PLACE, TYPE, ...getContentKeys(edit.content ?? {})], isWork: true }];
    case ELEMENT_DELETE:
      return [{ id: edit.id, fields: [PLACE], isWork: false }];
    case ELEMENT_UPDATE:
      return edit.updates.flatMap((update) => describeUpdate(update, edit.silent));
    case ELEMENT_MOVE_AND_UPDATE:
      return describeUpdate(edit);
    case ELEMENT_MOVE_MULTI:
      return edit.moves
        .filter(({ autoPush }) => !autoPush)
        .map(({ id, from, location }) => ({ id, fields: [PLACE], isWork: from?.parentId !== location.parentId }));
    case ELEMENT_DIFF_UPDATE:
      return describeUpdate({ ...edit, changes: { textContent: edit.changes.textContent as RichText } });
    case ELEMENT_SET_TYPE:
    case ELEMENT_CONVERT_TO_CLONE:
      return [{ id: edit.id, fields: [TYPE], isWork: false }];
    case ELEMENT_CONVERT_TO_CLONE_REVERT:
      return [{ id: edit.clonedElementId, fields: [TYPE], isWork: false }];
    default:
      edit satisfies
        | ElementDuplicateContentsAction
        | ElementForceLoadAction
        | ElementUpdateAclAction
        | ElementsResetScoresAction;
      return [];
  }
}

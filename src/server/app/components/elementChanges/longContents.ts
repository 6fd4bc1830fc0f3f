import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { isDrawingPath } from '#common/drawings/drawingModel.ts';
import type { KeyWith } from '#common/elements/contentFields.ts';
import type { ContentKey, ElementContent } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { readFields } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import { isLongerThan } from '../elementStore/recordWeight.ts';
import { isTable } from './tableEdits.ts';

/** As many characters as a field holds that is neither a text, a table nor a drawing. */
const MAX_FIELD_LENGTH = 100_000;

/** They are read again and again, for the rights to all that lies in them, and for everybody who can reach them. */
const WITHOUT_TEXT: ElementType[] = [
  ElementType.BOARD_TYPE,
  ElementType.ALIAS_TYPE,
  ElementType.COLUMN_TYPE,
  ElementType.TASK_LIST_TYPE,
];
const WITH_DRAWING: ElementType[] = [ElementType.SKETCH_TYPE, ElementType.ANNOTATION_TYPE, ElementType.IMAGE_TYPE];

type Test = (value: unknown, type: ElementType) => boolean;

/** The shape of a text has been checked already. */
const isText: Test = (value, type) => !Array.isArray(value) && !WITHOUT_TEXT.includes(type);

const LONG_FIELDS: Record<KeyWith<'isPlain', true>, Test> = {
  textContent: isText,
  caption: isText,
  tableContent: (value, type) => type === ElementType.TABLE_TYPE && isTable(value),
  drawing(value, type) {
    const { paths } = readFields(value);
    return WITH_DRAWING.includes(type) && (!paths || (Array.isArray(paths) && paths.every(isDrawingPath)));
  },
};

export function requireHandMadeComment(comment: CommentRecord, stored?: CommentRecord) {
  if (isLongerThan(MAX_FIELD_LENGTH, comment) && !isLongerThan(MAX_FIELD_LENGTH, stored))
    throw badRequest('That is too much for one comment.', 413);
}

/**
 * Refuses content that no hand could make, since whoever reads it later would hold everybody up. What has been stored before
 * there was a limit can still be changed.
 */
export function requireHandMade(type: ElementType, content: ElementContent, stored: ElementContent = {}) {
  for (const [key, value] of Object.entries(content)) {
    if (!isLongerThan(MAX_FIELD_LENGTH, value)) continue;
    const mayBeLong = Object.hasOwn(LONG_FIELDS, key) && LONG_FIELDS[key as keyof typeof LONG_FIELDS](value, type);
    if (!mayBeLong && !isLongerThan(MAX_FIELD_LENGTH, stored[key as ContentKey]))
      throw badRequest(`That is too much for the field ${key.slice(0, 50)}.`, 413);
  }
}

// What people put into elements besides the texts of notes: each field, and comments, with how a window enters a piece.
// The compiler asks for every field that holds people's work.

import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { addComment } from '#client/element/comment/store/commentActions.ts';
import { saveFramedDrawing } from '#client/element/drawing/drawingEditor/saveFramedDrawing.ts';
import { setLinkElementUrl } from '#client/element/link/linkActions.ts';
import { updateReaction } from '#client/element/reactions/reactionActions.ts';
import { updateCell } from '#client/element/table/tableActions.ts';
import { assignTask, setElementDueDate } from '#client/element/task/pills/taskPillActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import type { Action } from '#common/actions/actionTypes.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { type DrawingPaths, getDrawing } from '#common/drawings/drawingModel.ts';
import type { KeyWith } from '#common/elements/contentFields.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';

/**
 * `element` matters to the drawing, which builds on what is there, and `slot` to the table, where
 * it picks the cell. The other kinds need just the id and the piece.
 */
type Entry = { id: string; element: ImQVElement; piece: string; slot: number };

type WorkKind = {
  types: readonly ElementType[];
  /** Whether all pieces stand side by side. Otherwise each takes the place of the one before. */
  isGathered?: boolean;
  /**
   * Only builds the action or thunk. Nothing changes until the caller dispatches it.
   */
  enter(entry: Entry): Action | AppThunk<unknown>;
};

/**
 * The fields whose description says that they hold people's work. A new one fails the `satisfies`
 * check at the end of `WORK_KINDS` until it gets an entry there or is named in
 * `FieldWithoutPieces`.
 */
type FieldWithWork = KeyWith<'holds', 'RICH_TEXT' | 'WORDS' | 'WORK'>;

/** `undoSteps.ts` has these: a text grows by whole sentences, and a tick and a colour hold no words. */
type FieldWithoutPieces = 'textContent' | 'isComplete' | 'color';

const FRAME = { width: 20, height: 20 };

/**
 * The piece serves as the stroke's id, so it can be found again in a stored drawing. Both points
 * lie within the frame of 20 by 20.
 */
export const toStroke = (id: string): DrawingPaths[number] => ({
  id,
  size: 1,
  color: null,
  points: [
    [1, 1, 0.5],
    [9, 9, 0.5],
  ],
});

/**
 * The keys are checked first and then widened to `string`, so that callers can look a kind up by
 * name. The compiler therefore does not notice a misspelt name in such a lookup.
 */
export const WORK_KINDS = {
  tableContent: {
    types: ['TABLE'],
    // Slots 0 to 5 reach six different cells, as 3 and 2 have no common factor: slot 3 is row 0,
    // column 1, and slot 4 is row 1, column 0. Slot 6 is back at the first cell.
    enter: ({ id, piece, slot }) =>
      updateCell(id, { row: slot % 3, col: slot % 2 }, (cell) => ({ ...cell, value: piece })),
  },
  drawing: {
    types: ['SKETCH'],
    isGathered: true,
    // The paths already there are passed along with the new stroke, so earlier pieces stay. An
    // element without a drawing starts from an empty list.
    enter: ({ id, element, piece }) =>
      saveFramedDrawing(
        [...(getDrawing(element)?.paths ?? []), toStroke(piece)],
        { elementId: id, frame: FRAME, imageRotation: 0 },
        [piece],
      ),
  },
  url: {
    types: ['LINK'],
    enter: ({ id, piece }) => setLinkElementUrl(id, `https://oak.example/${piece}`),
  },
  caption: {
    types: ['IMAGE', 'LINK', 'TABLE', 'SKETCH'],
    // The caption is switched on in the same update, so that it is shown as well as stored.
    enter: ({ id, piece }) => updateElement({ id, changes: { caption: toText(piece), showCaption: true } }),
  },
  image: {
    types: ['IMAGE'],
    enter: ({ id, piece }) => updateElement({ id, changes: { image: { original: piece }, uploadId: null } }),
  },
  title: {
    types: ['BOARD', 'COLUMN', 'DOCUMENT', 'TASK_LIST', 'TABLE', 'LINK'],
    enter: ({ id, piece }) => updateElement({ id, changes: { title: piece } }),
  },
  lineLabel: {
    types: ['LINE'],
    enter: ({ id, piece }) => updateElement({ id, changes: { lineLabel: piece, lineLabelEnabled: true } }),
  },
  dueDate: {
    types: ['TASK'],
    // The piece has to be a date here, not just any word.
    enter: ({ id, piece }) => setElementDueDate(id, { dueDate: piece, hasDueDateTime: false, dueReminder: 'none' }),
  },
  assignments: {
    types: ['TASK'],
    // The name is the same for every piece, so only the id tells two assignments apart.
    enter: ({ id, piece }) => assignTask(id, { assigneeId: piece, assigneeName: 'Cy' }),
  },
  file: {
    types: ['FILE'],
    enter: ({ id, piece }) => updateElement({ id, changes: { file: { url: piece }, uploadId: null } }),
  },
  welcomeMessage: {
    types: ['BOARD'],
    enter: ({ id, piece }) => updateElement({ id, changes: { welcomeMessage: piece, showWelcomeMessage: true } }),
  },
  reactions: {
    types: ['CARD', 'TABLE', 'TASK'],
    isGathered: true,
    enter: ({ id, piece }) => updateReaction({ updateIds: [id], emojiCode: piece }),
  },
  comment: {
    types: ['COMMENT_THREAD'],
    isGathered: true,
    enter: ({ id, piece }) => addComment({ threadId: id, text: toText(piece) }),
  },
} satisfies Record<Exclude<FieldWithWork, FieldWithoutPieces> | 'comment', WorkKind> as Record<string, WorkKind>;

// What people put into elements besides the texts of notes, each kind with how a window enters a piece of it.

import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { addComment } from '#client/element/comment/store/commentActions.ts';
import { saveFramedDrawing } from '#client/element/drawing/drawingEditor/saveFramedDrawing.ts';
import { setLinkElementUrl } from '#client/element/link/linkActions.ts';
import { updateReaction } from '#client/element/reactions/reactionActions.ts';
import { updateCell } from '#client/element/table/tableActions.ts';
import { setElementDueDate } from '#client/element/task/pills/taskPillActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import type { Action } from '#common/actions/actionTypes.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { type DrawingPaths, getDrawing } from '#common/drawings/drawingModel.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';

type Entry = { id: string; element: ImQVElement; piece: string; slot: number };

type WorkKind = {
  types: readonly ElementType[];
  /** Whether all pieces stand side by side. Otherwise each takes the place of the one before. */
  isGathered?: boolean;
  enter(entry: Entry): Action | AppThunk<unknown>;
};

const FRAME = { width: 20, height: 20 };

export const toStroke = (id: string): DrawingPaths[number] => ({
  id,
  size: 1,
  color: null,
  points: [
    [1, 1, 0.5],
    [9, 9, 0.5],
  ],
});

export const WORK_KINDS = {
  cell: {
    types: ['TABLE'],
    enter: ({ id, piece, slot }) =>
      updateCell(id, { row: slot % 3, col: slot % 2 }, (cell) => ({ ...cell, value: piece })),
  },
  stroke: {
    types: ['SKETCH'],
    isGathered: true,
    enter: ({ id, element, piece }) =>
      saveFramedDrawing(
        [...(getDrawing(element)?.paths ?? []), toStroke(piece)],
        { elementId: id, frame: FRAME, imageRotation: 0 },
        [piece],
      ),
  },
  address: {
    types: ['LINK'],
    enter: ({ id, piece }) => setLinkElementUrl(id, `https://oak.example/${piece}`),
  },
  caption: {
    types: ['IMAGE', 'LINK', 'TABLE', 'SKETCH'],
    enter: ({ id, piece }) => updateElement({ id, changes: { caption: toText(piece), showCaption: true } }),
  },
  picture: {
    types: ['IMAGE'],
    enter: ({ id, piece }) => updateElement({ id, changes: { image: { original: piece }, uploadId: null } }),
  },
  title: {
    types: ['BOARD', 'COLUMN', 'DOCUMENT', 'TASK_LIST', 'TABLE', 'LINK'],
    enter: ({ id, piece }) => updateElement({ id, changes: { title: piece } }),
  },
  label: {
    types: ['LINE'],
    enter: ({ id, piece }) => updateElement({ id, changes: { lineLabel: piece, lineLabelEnabled: true } }),
  },
  dueDate: {
    types: ['TASK'],
    enter: ({ id, piece }) => setElementDueDate(id, { dueDate: piece, hasDueDateTime: false, dueReminder: 'none' }),
  },
  reaction: {
    types: ['CARD', 'TABLE', 'TASK'],
    isGathered: true,
    enter: ({ id, piece }) => updateReaction({ updateIds: [id], emojiCode: piece }),
  },
  comment: {
    types: ['COMMENT_THREAD'],
    isGathered: true,
    enter: ({ id, piece }) => addComment({ threadId: id, text: toText(piece) }),
  },
} satisfies Record<string, WorkKind> as Record<string, WorkKind>;

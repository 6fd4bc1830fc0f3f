// What one person does that can be undone, and what another puts into it: the rows and columns of a table of which all
// pairs are played. The compiler asks for whatever a new type of element needs here.

import { convertToClone } from '#client/element/actions/elementCopyActions.ts';
import { setElementType, updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import { deleteComment, updateComment } from '#client/element/comment/store/commentActions.ts';
import { getThreadComments } from '#client/element/comment/store/commentsSelector.ts';
import { setTaskCompletion } from '#client/element/task/taskActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '#client/utils/undoRedo/undoRedoConstants.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementContent, ElementId } from '#common/elements/elementModel.ts';
import { ElementType, type StoredElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { toCloneContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import type { PlainWindow } from './plainWindow.ts';
import { toStroke, WORK_KINDS } from './workKinds.ts';

const { TASK_TYPE, TASK_LIST_TYPE, CLONE_TYPE, ALIAS_TYPE, BOARD_TYPE, COLUMN_TYPE, CARD_TYPE } = ElementType;

const FRAME = { width: 20, height: 20 };
/**
 * The cast through `unknown` lets this partial drawing, one stroke in a small frame, stand as
 * content. The SKETCH and ANNOTATION samples share the object, so nobody may change it in place.
 */
const drawing = { ...FRAME, paths: [toStroke('first')] } as unknown as ElementContent['drawing'];

/** An element of each type with something in it. `linkedId` is a board for a shortcut, and a note for a synced copy. */
export const SAMPLES: Record<StoredElementType, (linkedId: ElementId) => ElementContent> = {
  ALIAS: (linkTo) => ({ linkTo }),
  BOARD: () => ({ title: 'Pond' }),
  COLUMN: () => ({ title: 'Plants' }),
  CARD: () => ({ textContent: toText('Oak.') }),
  LINK: () => ({ url: 'https://oak.example' }),
  LINE: () => ({ start: { x: 0, y: 0 }, end: { x: 50, y: 50 } }),
  IMAGE: () => ({ image: { original: 'oak.png' } }),
  FILE: () => ({ file: { url: 'oak.pdf', filename: 'oak.pdf' } }),
  COMMENT_THREAD: () => ({}),
  TASK_LIST: () => ({ title: 'To do' }),
  TASK: () => ({ textContent: toText('Dig.') }),
  CLONE: (linkTo) => ({ linkTo }),
  SKETCH: () => ({ drawing }),
  ANNOTATION: () => ({ drawing, width: 20 }),
  COLOR_SWATCH: () => getColorSwatchContent('#ff0000', 'RGB'),
  DOCUMENT: () => ({ title: 'Plan', textContent: toText('Dig.') }),
  // One row of two cells, with one width for each column. Work entered with slot 0 goes to row 0,
  // column 0, and so takes the place of 'a'.
  TABLE: () => ({ tableContent: { data: [[{ value: 'a' }, { value: 'b' }]], colWidthsGU: [10, 10] } }),
};

/**
 * `SAMPLES` must have a key for each stored type, so a new type joins this list, and the steps
 * built from it, as soon as its sample is written. `Object.keys` only promises strings, hence the
 * cast.
 */
const ALL_TYPES = Object.keys(SAMPLES) as StoredElementType[];
/**
 * For the steps that put an element straight on a canvas, and for `resize`. Tasks still take part
 * in `trash` and in the kinds of work that name them.
 */
const WITHOUT_TASKS = ALL_TYPES.filter((type) => type !== TASK_TYPE);

/**
 * One kind of work: where it can go, and how a window does it. What `enter` answers, if anything,
 * is the text to look for; without an answer it is the piece itself.
 */
type Work = {
  types: readonly StoredElementType[];
  /** Nobody has put anything in, so that every undo goes ahead. */
  isNone?: true;
  /** Puts the piece into the element, and may answer what to look for in its place. */
  enter(window: PlainWindow, id: ElementId, piece: string): unknown;
};

/** What somebody can put into an element, or into what lies in it. */
export const WORKS: Record<string, Work> = {
  nothing: { types: [], isNone: true, enter() {} },
  'what a window adds by itself': {
    types: ['IMAGE'],
    isNone: true,
    enter(window, id) {
      // The present image is spread first, so that `original` stays beside the added `colors`. An
      // image without content yields just the colours.
      const image = { ...window.getContent(id)?.image, colors: ['#0a5c36'] };
      const options = { silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID };
      window.perform(updateElement({ id, changes: { image }, ...options }));
    },
  },
  ...Object.fromEntries(
    Object.entries(WORK_KINDS).map(([kind, { types }]): [string, Work] => [
      kind,
      { types: types as StoredElementType[], enter: (window, id, piece) => window.enter(kind, id, piece, 0) },
    ]),
  ),
  dueDate: {
    types: [TASK_TYPE],
    // This key comes after the spread of `WORK_KINDS` and so replaces the `dueDate` from there. A
    // piece such as 'hers' is no date, so a fixed one is entered and answered as the text to look
    // for.
    enter(window, id) {
      const piece = '2033-05-18T03:33:20.000Z';
      window.enter('dueDate', id, piece, 0);
      return piece;
    },
  },
  text: {
    types: [CARD_TYPE, 'DOCUMENT', TASK_TYPE, CLONE_TYPE],
    // `void` drops whatever `write` answers, so that it is not taken for a text to look for.
    enter: (window, id, piece) => void window.write(id, piece),
  },
  tick: {
    types: [TASK_TYPE],
    // A tick has no room for the piece. The answer is a bit of JSON without spaces, as
    // `JSON.stringify` writes it, so the search has to run over the element's serialized content.
    enter(window, id) {
      window.perform(setTaskCompletion({ id, isComplete: true }));
      return '"isComplete":true';
    },
  },
  colour: {
    types: ['COLOR_SWATCH'],
    // The sample swatch is '#ff0000', so this other colour shows as a change. Only the `color`
    // part is answered, in serialized form, as the swatch cannot hold the piece.
    enter(window, id) {
      const content = getColorSwatchContent('#0a5c36', 'RGB');
      window.perform(updateElement({ id, changes: content }));
      return JSON.stringify(content.color);
    },
  },
  'an element inside': {
    types: ALL_TYPES.filter((type) => isContainerType(type) && type !== ALIAS_TYPE),
    // Task lists and tasks get a task, other containers a card. A board takes its child at a place
    // on its canvas and has to be open for that; the others take it into their list, without a
    // visit.
    async enter(window, id, piece) {
      const type = window.getType(id);
      const isForTasks = type === TASK_LIST_TYPE || type === TASK_TYPE;
      // Read before the visit, so that the window can go back to the board where it began.
      const boardId = window.getBoardId();
      if (type === BOARD_TYPE) await window.visit(id);
      window.create(isForTasks ? TASK_TYPE : CARD_TYPE, type === BOARD_TYPE ? onCanvas(id, 7, 9) : inList(id), piece);
      if (type === BOARD_TYPE) await window.visit(boardId);
    },
  },
};

export type UndoScene = {
  window: PlainWindow;
  /** The element with which the step is done. It lies on one of the boards. */
  id: ElementId;
  /**
   * The board where drags, pastes and new elements end up, except in 'drag home'.
   */
  sharedId: ElementId;
  /**
   * Where steps from 'private' begin, and where 'drag home' ends.
   */
  privateId: ElementId;
  /** On the shared board. */
  columnId: ElementId;
};

/**
 * A step as data: which types it suits, where it may start, and the act itself. The answer of
 * `act` is `unknown` because many steps simply pass on what the window call returns, so its user
 * has to tell an element's id from anything else.
 */
export type UndoStep = {
  types: readonly StoredElementType[];
  /** What others find afterwards, if that is of another type. */
  becomes?: readonly StoredElementType[];
  /** Where the element lies that the step begins with. */
  from: readonly ('shared' | 'private')[];
  /** Answers the element that others may go on with, if that is another one. */
  act(scene: UndoScene): unknown;
};

const fill = ({ window, id }: UndoScene, changes: ElementContent) => window.perform(updateElement({ id, changes }));

/**
 * Takes the element, opens the shared board and pastes there, then answers the element to go on
 * with. The pasted one is found by comparing the window's elements before and after, since the
 * result of `paste` is not used.
 */
async function carry({ window, id, sharedId }: UndoScene, operation: 'cut' | 'copy') {
  window.take(operation, [id]);
  await window.visit(sharedId);
  // Noted after the visit and before the paste: elements that come in with the shared board must
  // not count as pasted.
  const before = new Set(window.list(...ALL_TYPES));
  window.paste(onCanvas(sharedId, 60, 60));
  // With a and b before, and a, b and c after, the answer is c. If no new id has turned up, the
  // element has kept its own, and that is answered.
  return window.list(...ALL_TYPES).find((each) => !before.has(each)) ?? id;
}

/**
 * Builds a step that changes the type in place. The id stays the same, so others go on with the
 * element they know, now of type `elementType`.
 */
const convert = (elementType: StoredElementType, ...types: StoredElementType[]): UndoStep => ({
  types,
  becomes: [elementType],
  from: ['shared'],
  act: ({ window, id }) => window.perform(setElementType({ id, elementType })),
});

/**
 * Besides the steps written out here, each kind in `WORKS` that is not marked `isNone` becomes
 * one, such as 'enter: tick'. Those drop the answer of `enter`, as it is a text to look for and
 * not the id of an element.
 */
export const UNDO_STEPS: Record<string, UndoStep> = {
  create: {
    types: WITHOUT_TASKS.filter((type) => type !== CLONE_TYPE && type !== ALIAS_TYPE),
    from: ['shared'],
    // The scene's element serves as a pattern: its type and content are read, and a second element
    // is made from them. Synced copies and shortcuts are left out of the types, as their content
    // is a link to another element.
    act: ({ window, id, sharedId }) =>
      window.create(window.getType(id), onCanvas(sharedId, 60, 60), undefined, window.getContent(id)),
  },
  'put a synced copy of it on the shared board': {
    types: [CARD_TYPE],
    becomes: [CLONE_TYPE],
    from: ['shared', 'private'],
    // The element may lie on the private board, so the shared one is opened before the copy is
    // made there. The copy is answered, because others go on with it and not with the original.
    async act({ window, id, sharedId }) {
      await window.visit(sharedId);
      return window.create(CLONE_TYPE, onCanvas(sharedId, 60, 60), undefined, toCloneContent({}, id));
    },
  },
  'drag to the shared board': {
    types: WITHOUT_TASKS,
    from: ['shared', 'private'],
    // From 'shared' this is a move within one board; from 'private' it brings the element to
    // another.
    act: ({ window, id, sharedId }) => window.move(id, onCanvas(sharedId, 60, 60)),
  },
  'drag home': {
    types: WITHOUT_TASKS,
    from: ['shared'],
    act: ({ window, id, privateId }) => window.move(id, onCanvas(privateId, 60, 60)),
  },
  'drag into a column': {
    types: [CARD_TYPE, 'LINK', TASK_LIST_TYPE, 'TABLE'],
    from: ['shared', 'private'],
    // The column lies on the shared board, so a step from 'private' changes the board as well as
    // the parent.
    act: ({ window, id, columnId }) => window.move(id, inList(columnId)),
  },
  'cut and paste': { types: WITHOUT_TASKS, from: ['private'], act: (scene) => carry(scene, 'cut') },
  'copy and paste': { types: WITHOUT_TASKS, from: ['shared', 'private'], act: (scene) => carry(scene, 'copy') },
  trash: { types: ALL_TYPES, from: ['shared'], act: ({ window, id }) => window.trash(id) },
  'turn into a document or board': {
    types: [CARD_TYPE, COLUMN_TYPE],
    becomes: ['DOCUMENT', BOARD_TYPE],
    from: ['shared'],
    act: ({ window, id }) => window.convert(id),
  },
  'turn into a note': {
    types: ['DOCUMENT'],
    becomes: [CARD_TYPE],
    from: ['shared'],
    act: ({ window, id }) => window.convert(id),
  },
  'turn into a list': convert(TASK_LIST_TYPE, CARD_TYPE),
  'turn into a sketch': convert('SKETCH', 'ANNOTATION'),
  'keep in sync with another note': {
    types: [CARD_TYPE],
    becomes: [CLONE_TYPE],
    from: ['shared'],
    // The other note has to exist first, since the conversion needs its id. It says 'Oak.' like
    // the sample card. `knownWork` is listed before the conversion is performed, and so describes
    // the card as it was. Nothing is answered: the scene's element itself becomes the copy.
    act({ window, id, sharedId }) {
      const originalElementId = window.create(CARD_TYPE, onCanvas(sharedId, 90, 90), 'Oak.');
      window.perform(convertToClone({ id, originalElementId, knownWork: window.listHandWork(id) }));
    },
  },
  resize: { types: WITHOUT_TASKS, from: ['shared'], act: (scene) => fill(scene, { width: 50 }) },
  'edit a comment': {
    types: ['COMMENT_THREAD'],
    from: ['shared'],
    // Takes the first comment of the thread. The sample thread brings none, so one must have been
    // added before this step; the defaults only keep the destructuring from throwing.
    act: ({ window, id }) => {
      const [{ _id = '' } = {}] = getThreadComments(window.getState(), { threadId: id });
      window.perform(updateComment({ _id, text: toText('Changed.') }));
    },
  },
  'delete a comment': {
    types: ['COMMENT_THREAD'],
    from: ['shared'],
    // Finds its comment in the same way as the edit above, and needs one there too. The thread
    // itself stays.
    act: ({ window, id }) => {
      const [{ _id = '' } = {}] = getThreadComments(window.getState(), { threadId: id });
      window.perform(deleteComment({ _id }));
    },
  },
  ...Object.fromEntries(
    Object.entries(WORKS)
      .filter(([, { isNone }]) => !isNone)
      .map(([kind, { types, enter }]): [string, UndoStep] => [
        `enter: ${kind}`,
        { types, from: ['shared'], act: async ({ window, id }) => void (await enter(window, id, 'hers')) },
      ]),
  ),
};

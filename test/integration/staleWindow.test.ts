// What a window does while it has no connection reaches the service after what others have done meanwhile.
import { sortBy, uniq } from 'es-toolkit';
import { beforeAll, expect, vi } from 'vitest';
import { moveCanvasOrigin } from '#client/canvas/store/canvasSizeActions.ts';
import { removeBlankCaption } from '#client/components/caption/captionActions.ts';
import { updateSelectedElementsColor } from '#client/element/actions/elementColorActions.ts';
import { moveElements } from '#client/element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '#client/element/actions/elementTrashActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { initializeBoard } from '#client/element/board/boardTitleActions.ts';
import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import type { ElementDragItem } from '#client/element/dnd/dndTypes.ts';
import { dropElements } from '#client/element/dnd/elementDropActions.ts';
import { getEditTakerId } from '#client/element/editing/currentlyEditingSelector.ts';
import { getWholeCrop, saveCrop } from '#client/element/image/modal/cropActions.ts';
import { saveLineLabel, updateLineEdge } from '#client/element/line/lineActions.ts';
import { fetchLinkPreview } from '#client/element/link/linkActions.ts';
import { getSelectedElementIds } from '#client/element/selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { updateCell, updateTableElement } from '#client/element/table/tableActions.ts';
import { getTable } from '#client/element/table/tableSelector.ts';
import {
  assignTask,
  type PillKind,
  setElementDueDate,
  togglePill,
} from '#client/element/task/pills/taskPillActions.ts';
import { getRemoteHolderId } from '#client/remoteActivity/remoteSelectedElementsSelector.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { shouldSyncAction } from '#client/utils/socket/prepareActionForServer.ts';
import { undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { stackAtEnd } from '#client/workspace/contextMenu/elementMenuActions.ts';
import { arrangeSelectedElements } from '#client/workspace/toolbar/components/selectionTools/arrangementTools/arrangementActions.ts';
import { updateElementsColorDisplay } from '#client/workspace/toolbar/components/selectionTools/colorDisplayTool/colorDisplayActions.ts';
import { updateElementsIcon } from '#client/workspace/toolbar/components/selectionTools/iconTools/popup/iconsPopupActions.ts';
import type { Action } from '#common/actions/actionTypes.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementContent, ImQVElement, LineEdge, QVElement } from '#common/elements/elementModel.ts';
import type { StoredElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { asPoint, translate } from '#common/maths/geometry/point.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { insertLines } from '#common/table/tableStructureUtils.ts';
import { getShowAssignments, getTaskAssignment } from '#common/tasks/taskContent.ts';
import type { StoredElement } from '#server/app/components/elementStore/elementRows.ts';
import { it, type Scene, update } from '#server/testing/sharedBoard.ts';
import { pause } from '../support/fastTime.ts';
import { playRounds } from '../support/playRounds.ts';
import { type BoardScene, createScene, loadWindows, openBoards } from '../support/twoWindows.ts';

// Vitest lifts this call above the imports, so the client modules receive this lookup when they
// load. It answers every address with the same picture, preview.png, which the row about replacing
// a preview expects to find.
vi.mock('#client/utils/services/mediaService.ts', () => ({
  mediaService: {
    link: { fetchLink: async () => ({ data: { link: {}, image: { regular: 'preview.png' } } }) },
  },
}));

beforeAll(loadWindows);

/** Changes the element, which is as it was at first, and sends that when somebody else has changed it too. */
async function changeLate(
  { ann, bob, boardId }: Scene,
  element: Partial<QVElement> & { id: string },
  change: (element: ImQVElement) => AppThunk,
  others: ElementContent,
) {
  // This store knows only the element as it is passed in, so the change is worked out from content
  // that is out of date by the time it is sent.
  const store = createBoardStore(element);
  store.dispatch(change(store.element(element.id) as ImQVElement));
  // A thunk may load modules on demand and dispatch only afterwards. Without this wait such
  // actions would be missing from the list.
  await vi.dynamicImportSettled();
  // Only actions meant for the service are kept, and turning them into JSON gives them the form in
  // which they would travel. The store calls its board "board", so quoted strings that begin with
  // it get the id of the scene's board instead.
  const sent = JSON.stringify(store.dispatched.filter(shouldSyncAction)).replaceAll('"board', `"${boardId}`);

  // Bob's change goes first although Ann's is already made, which is what makes hers late. Hers
  // then go one at a time, each awaited, so that they arrive in the order they were made and the
  // answers stand in the same order.
  await bob.send(update(element.id, others));
  const answers = [];
  for (const action of JSON.parse(sent)) answers.push(await ann.send(action));
  return answers;
}

/**
 * Red is what the swatch starts with, black what the late recolouring leads to, and blue what
 * somebody else chooses meanwhile.
 */
const [red, black, blue] = ['#ff0000', '#000000', '#0000ff'].map((color) => getColorSwatchContent(color, 'RGB'));
/**
 * This holds a caption and no colour, as if somebody had only renamed the swatch. The row that
 * uses it therefore expects the fields of black with this caption laid over them.
 */
const ink = { caption: toText('Ink of the pond') };
const recolour = (swatch: ImQVElement) => updateSelectedElementsColor({ color: '#000000', selectedElements: [swatch] });
const showAsHsl = (swatch: ImQVElement) => updateElementsColorDisplay({ elements: [swatch], colorDisplay: 'HSL' });

// A row gives its title, the late change, what somebody else does first and the content that must
// be stored. In the last row only the way of showing the colour changes, worked out from red, and
// this must not bring the values of red back over blue.
it.for<[string, (swatch: ImQVElement) => AppThunk, ElementContent, ElementContent]>([
  ['gets the name of its new colour', recolour, {}, black],
  ['keeps the name that somebody else has given it', recolour, ink, { ...black, ...ink }],
  ['keeps the colour that somebody else has given it', showAsHsl, blue, blue],
])('a colour swatch %s', async ([, change, others, expected], { scene }) => {
  const elementType = 'COLOR_SWATCH';
  // The service gets the same red content that changeLate gives to its store, so both sides start
  // out equal.
  const id = scene.seed.add(elementType, scene.boardId, { content: red });
  for (const answer of await changeLate(scene, { id, elementType, content: red }, change, others))
    expect(answer).toEqual({ status: 200 });
  expect(scene.stored(id)?.content).toMatchObject(expected);
});

it.for<[string, ElementContent, string]>([
  ['goes into the trash', { textContent: toText('Dig') }, 'TRASH'],
  [
    'stays when somebody else has gone on with it, since no trash lists it',
    { textContent: toText('Dig out') },
    'INBOX',
  ],
])('a removed to-do %s', async ([, others, section], { scene }) => {
  const { seed, boardId, stored } = scene;
  const listId = seed.add('TASK_LIST', boardId);
  // The same fields go to the service and to the late store, so the text is "Dig" on both sides.
  // The first row writes "Dig" once more, which changes nothing, while "Dig out" counts as going
  // on with the to-do.
  const task = { elementType: 'TASK', location: inList(listId), content: { textContent: toText('Dig') } } as const;
  const id = seed.add('TASK', listId, task);
  // The due date and the assignee are the remover's own changes, sent just before the removal.
  // They must not be taken for somebody else's work, or the to-do would stay in the first row as
  // well.
  const remove = (): AppThunk => (dispatch) => {
    dispatch(setElementDueDate(id, { dueDate: '2031-01-01', dueReminder: '9am', hasDueDateTime: false }));
    dispatch(assignTask(id, { assigneeId: 'ada', assigneeName: 'Ada' }));
    dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: id }));
  };
  const answers = await changeLate(scene, { id, ...task }, remove, others);
  // The removal is one of several actions, so its answer is looked for among all of them.
  // Spreading false adds no field: the first row looks for a plain 200, the second for one that
  // names the to-do as left out. Other actions may also be answered with a plain 200, so the
  // section checked next decides the first row.
  expect(answers).toContainEqual({ status: 200, ...(section === 'INBOX' && { leftOutIds: [id] }) });
  expect(stored(id)?.location?.section).toBe(section);
});

/**
 * Something a window does, given as a function because the ids exist only once a scene has been
 * made. The rows of the table can thus be written down beforehand, and each round fills in its own
 * element and scene.
 */
type Deed = (id: string, scene: BoardScene) => Action | AppThunk<unknown>;

/**
 * Looks the element up when the thunk runs, in the state of the window that performs it. In the
 * window without a connection that is the element as it was before the others' deed, so the change
 * rests on old content.
 */
const withElement =
  (change: (element: ImQVElement) => Action | AppThunk<unknown>): Deed =>
  (id): AppThunk<unknown> =>
  (dispatch, getState) =>
    dispatch(change(getElements(getState()).get(id) as ImQVElement) as Action);
const change =
  (changes: ElementContent): Deed =>
  (id) =>
    updateElement({ id, changes });
/**
 * The height is 5 unless it is given, so moveTo(100) puts the element at 100, 5. The row about the
 * moved line expects its start exactly there.
 */
const moveTo =
  (x: number, y = 5): Deed =>
  (id, { sharedId }) =>
    moveElements({ moves: [{ id, location: onCanvas(sharedId, x, y) }] });
const trash: Deed = (elementId, { sharedId: currentBoardId }) => moveElementsToTrash({ currentBoardId, elementId });
/** The deed, done to the note or the column that lies on the same board. */
const elsewhere =
  (name: 'linkedId' | 'columnId', deed: Deed): Deed =>
  (_id, scene) =>
    deed(scene[name], scene);

const [friday, monday] = ['2031-01-03T09:00:00.000Z', '2031-01-06T09:00:00.000Z'];
/**
 * The same deed sets a date in both windows, so the rows differ only in who performs it and when.
 */
const setDueDate =
  (dueDate: string): Deed =>
  (id) =>
    setElementDueDate(id, { dueDate, hasDueDateTime: false, dueReminder: 'none' });
const assign: Deed = (id) => assignTask(id, { assigneeId: 'bea', assigneeName: 'Bea' });
/**
 * Whether this switches the pill on or off depends on what the window itself shows. Rows with a
 * before deed have the pill there already and switch it off, rows without one switch it on, even
 * if somebody else has filled it in meanwhile.
 */
const toggle =
  (kind: PillKind): Deed =>
  (id) =>
    togglePill(kind, id);
/**
 * Removes the element by way of a drop on the trash, where the trash deed dispatches the removal
 * directly. The drag item carries only the ids, and the drop target has to name the element among
 * those it accepts.
 */
const dropOnTrash: Deed = (id, { sharedId }) => {
  const location = buildTrashLocation({ currentBoardId: sharedId, addedDate: 1 });
  return dropElements({ draggedElementIds: [id] } as ElementDragItem, { location, acceptedElementIds: [id] });
};

/**
 * An end is given relative to the place of its line: with the line at 5, 5, an end at 30, -10 lies
 * at 35, -5 on the board. If somebody has moved the line to 100, 5 meanwhile, the end has to be
 * stored as -65, -10 to stay where it was put.
 */
const lead = (edge: LineEdgeName, newPosition: LineEdge) =>
  withElement((element) => updateLineEdge({ element, edge, newPosition }));
/**
 * Joins the end of the line to the note or the column. Which element that is comes from the scene,
 * so the deed made by lead is called at once with the same id and scene.
 */
const join =
  (name: 'linkedId' | 'columnId'): Deed =>
  (id, scene) =>
    lead('end', { x: 90, y: 0, elementId: scene[name], snapped: true })(id, scene);
const label =
  (text: string): Deed =>
  (id) =>
    saveLineLabel(id, text);

/**
 * A picture with an original is one that somebody has put there, and the link rows expect it to
 * outlast the preview. One that has only a regular size, like old.png, is an earlier preview and
 * gives way to the new one.
 */
const picture = { image: { original: 'oak.png' } };
const fetchPreview: Deed = (id) => fetchLinkPreview(id, 'https://oak.example');
/**
 * Two empty paragraphs make a document that has content but no text. The rows expect such a
 * caption to count as blank and to be switched off.
 */
const gap = { type: 'doc', content: [{ type: 'paragraph' }, { type: 'paragraph' }] } as const;
const whole = { original: 'whole.png', width: 30, height: 20 };
const crop = { x: 0, y: 0, width: 9, height: 9, rotate: 0 };
/**
 * While a picture is cropped, image holds the cut-out and originalImage the whole. Taking the crop
 * back must put the whole into image again and set the editor data to null, and must do neither
 * when somebody else has replaced the picture.
 */
const cropped = { image: { original: 'cropped.png' }, originalImage: whole, imageEditorData: crop };
const writeCaption = (caption: unknown) => change({ caption, showCaption: true } as ElementContent);
const nameFirst: Deed = (id) => initializeBoard({ id, title: 'Lake', transactionId: 1 });

/**
 * Arranging works on the selection, so both notes are selected first within the same thunk.
 * Aligning them at the top concerns their height, so the 90 across that somebody else has given
 * the note has to survive.
 */
const alignTop: Deed =
  (id, { linkedId }): AppThunk =>
  (dispatch) => {
    dispatch(selectOnlyElements({ ids: [id, linkedId] }));
    dispatch(arrangeSelectedElements('TOP'));
  };

const getSection = ({ location }: StoredElement) => location?.section;
/**
 * Only the distance across is read, as the rows that use this move the note with moveTo(90) and
 * leave its height at 5.
 */
const getPlace = ({ location }: StoredElement) => location?.position?.x;
/**
 * The result is false when the date is switched off, whether or not a date is still stored behind
 * the switch. That is why the rows expect false and not undefined, and the readers for the
 * assignee, the name of a line and the caption follow the same pattern.
 */
const getDueDate = ({ content }: StoredElement) => content?.showDueDate && content.dueDate;
const getAssignee = (task: StoredElement) => getShowAssignments(task) && getTaskAssignment(task)?.assigneeId;
const getPicture = ({ content }: StoredElement) => content?.image;
const getLabel = ({ content }: StoredElement) => content?.lineLabelEnabled && content.lineLabel;
const getCaption = ({ content }: StoredElement) => content?.showCaption && getEditorJsonText(content.caption);
/** Where the ends are on the board. At first that is at 5, 5 and at 55, 55. */
const getEnds = ({ location, content }: StoredElement) =>
  LINE_EDGES.map((edge) => translate(asPoint(content?.[edge] ?? {}), asPoint(location?.position ?? {})));

/**
 * Ada performs before while both windows are connected, so everybody knows of it. Then her
 * connection is cut, Bea performs others, and Ada performs own on what her window still shows.
 */
type Deeds = { before?: Deed; others?: Deed; own: Deed };
/**
 * Picks out of the stored element what a row is about. The second argument fetches other elements,
 * which the rows about room on a board need, since the room is kept with the parent board and not
 * with the note.
 */
type Reader = (element: StoredElement, get: (id: string) => StoredElement | undefined) => unknown;

// A row gives its title, the type of the element, the deeds, the reader and the value expected on
// the service. The rows about room read canvasOrigin, which reaches as far as something lies
// beyond the edge. With one note at -50 across and the other at -30 in height it becomes -50, -30.
// When the move to -50, -30 is undone while the other note lies at -20, it shrinks only to -20, 0.
it.for<[string, StoredElementType, Deeds, Reader, unknown]>([
  [
    'a due date that is switched on leaves one that somebody else has set',
    'TASK',
    { others: setDueDate(friday), own: toggle('due-date') },
    getDueDate,
    friday,
  ],
  [
    'a due date that is switched off leaves a newer one',
    'TASK',
    { before: setDueDate(friday), others: setDueDate(monday), own: toggle('due-date') },
    getDueDate,
    monday,
  ],
  [
    'a due date that is switched off goes',
    'TASK',
    { before: setDueDate(friday), own: toggle('due-date') },
    getDueDate,
    false,
  ],
  [
    'an assignee who is switched on leaves one whom somebody else has chosen',
    'TASK',
    { others: assign, own: toggle('assignment') },
    getAssignee,
    'bea',
  ],
  ['an assignee who is switched off goes', 'TASK', { before: assign, own: toggle('assignment') }, getAssignee, false],
  [
    'a to-do that is dragged onto the trash stays when somebody else has gone on with it',
    'TASK',
    { others: change({ textContent: toText('Dig out.') }), own: dropOnTrash },
    getSection,
    'INBOX',
  ],
  ['a to-do that is dragged onto the trash goes', 'TASK', { own: dropOnTrash }, getSection, 'TRASH'],
  [
    'one end of a line leaves the other where somebody else has led it',
    'LINE',
    { others: lead('start', { x: -20, y: 10 }), own: lead('end', { x: 30, y: -10 }) },
    getEnds,
    [
      { x: -15, y: 15 },
      { x: 35, y: -5 },
    ],
  ],
  [
    'one end of a line leaves the other where somebody else has moved the line',
    'LINE',
    { others: moveTo(100), own: lead('end', { x: 30, y: -10 }) },
    getEnds,
    [
      { x: 100, y: 5 },
      { x: 35, y: -5 },
    ],
  ],
  [
    'a removed line stays when somebody else has named it, since no trash lists it',
    'LINE',
    { others: label('Elm'), own: trash },
    (line) => [getSection(line), getLabel(line)],
    ['CANVAS', 'Elm'],
  ],
  [
    'an emptied name of a line leaves a newer one',
    'LINE',
    { before: label('Oak'), others: label('Elm'), own: label('') },
    getLabel,
    'Elm',
  ],
  [
    'a removed element lets go of no line that somebody else has joined to another',
    'LINE',
    { before: join('columnId'), others: join('linkedId'), own: elsewhere('columnId', trash) },
    (line) => [getSection(line), !!line.content?.end?.elementId],
    ['CANVAS', true],
  ],
  [
    'a removed element takes the line along that ends at it',
    'LINE',
    { before: join('columnId'), own: elsewhere('columnId', trash) },
    getSection,
    'TRASH',
  ],
  [
    "a link's preview leaves a picture that somebody else has put there",
    'LINK',
    { others: change(picture), own: fetchPreview },
    getPicture,
    picture.image,
  ],
  [
    "a link's preview takes the place of another one",
    'LINK',
    { others: change({ image: { regular: 'old.png' } }), own: fetchPreview },
    getPicture,
    { regular: 'preview.png' },
  ],
  [
    'an icon leaves a picture that somebody else has put there',
    'BOARD',
    { others: change(picture), own: withElement((board) => updateElementsIcon({ id: 'oak' } as BoardIcon, [board])) },
    getPicture,
    picture.image,
  ],
  [
    'a first title brings no colour where somebody else has chosen one',
    'BOARD',
    { others: change({ color: 'blue' }), own: nameFirst },
    ({ content }) => [content?.title, content?.color],
    ['Lake', 'blue'],
  ],
  [
    'a first title leaves a newer colour',
    'BOARD',
    { before: change({ color: 'red' }), others: change({ color: 'blue' }), own: nameFirst },
    ({ content }) => [content?.title, content?.color],
    ['Lake', 'blue'],
  ],
  [
    'a caption of line breaks goes, but not what somebody else has written there',
    'IMAGE',
    { before: writeCaption(gap), others: writeCaption(toText('Elm')), own: removeBlankCaption },
    getCaption,
    'Elm',
  ],
  ['a caption of line breaks goes', 'IMAGE', { before: writeCaption(gap), own: removeBlankCaption }, getCaption, false],
  [
    'a note that is brought to the front stays where somebody else has moved it',
    'CARD',
    { others: moveTo(90), own: withElement((note) => stackAtEnd([note], 'front')) },
    getPlace,
    90,
  ],
  [
    'a note that is brought to the front stays in the trash',
    'CARD',
    { others: trash, own: withElement((note) => stackAtEnd([note], 'front')) },
    getSection,
    'TRASH',
  ],
  [
    'a note that is aligned stays where somebody else has moved it',
    'CARD',
    { others: moveTo(90), own: alignTop },
    getPlace,
    90,
  ],
  [
    'a crop that is taken back leaves a picture that somebody else has put there',
    'IMAGE',
    {
      before: change(cropped),
      others: change({ ...picture, originalImage: null, imageEditorData: null } as never),
      own: withElement((element) => saveCrop(element, whole, getWholeCrop(whole))),
    },
    getPicture,
    picture.image,
  ],
  [
    'a crop that is taken back goes',
    'IMAGE',
    { before: change(cropped), own: withElement((element) => saveCrop(element, whole, getWholeCrop(whole))) },
    ({ content }) => [content?.image, content?.imageEditorData],
    [whole, null],
  ],
  [
    'room on one side of a board leaves the room that somebody else has made on another',
    'CARD',
    { others: elsewhere('linkedId', moveTo(-50)), own: moveTo(5, -30) },
    ({ location }, get) => get(location?.parentId ?? '')?.content?.canvasOrigin,
    { x: -50, y: -30 },
  ],
  [
    'an undo takes back as much room as is empty',
    'CARD',
    { before: moveTo(-50, -30), others: elsewhere('linkedId', moveTo(-20)), own: undoAction },
    ({ location }, get) => get(location?.parentId ?? '')?.content?.canvasOrigin,
    { x: -20, y: 0 },
  ],
  [
    'an undo that puts something back into room which is gone by now makes it anew',
    'CARD',
    {
      // Two moves in a row, to -20 and then to 5, so that the undo leads back to -20, beyond the
      // edge of the board. A single move to -20 would be undone to a place that needs no room.
      before: (id, scene) => (dispatch) => {
        for (const x of [-20, 5]) dispatch(moveTo(x)(id, scene) as Action);
      },
      // Takes the room away while Ada cannot learn of it. Her undo then has to bring the room for
      // -20 along, though her window may believe it is still there.
      others: (_id, { sharedId }) => moveCanvasOrigin(sharedId, null),
      own: undoAction,
    },
    ({ location }, get) => get(location?.parentId ?? '')?.content?.canvasOrigin,
    { x: -20, y: 0 },
  ],
])('without a connection, %s', async ([, type, { before, others, own }, read, expected]) => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type, from: 'shared' });
    const { ada, bea, until, settle, listDifferences, close } = await openBoards(service, scene);
    if (before) ada.perform(before(scene.id, scene));
    // The before deed has to be known everywhere before the cut. Otherwise it would wait with
    // Ada's later deed and reach the service after Bea's.
    await settle();
    service.cut('ada');
    if (others) bea.perform(others(scene.id, scene));
    // Bea's deed has this second to get to the service. Ada acts afterwards, still on her old
    // state, and what she does stays with her until the connection is mended.
    await until(pause(1000));
    ada.perform(own(scene.id, scene));
    await until(pause(1000));
    service.mend('ada');
    await settle();

    const { get } = service.stores.elements;
    // The value is read from the service's own store, so it is the outcome after both deeds and
    // not what one of the windows shows.
    expect(read(get(scene.id) as StoredElement, get)).toEqual(expected);
    expect(listDifferences()).toEqual([]);
    close();
  });
});

// The flag tells whether the writer corrects the cell while the first words are still unsent, or
// after the service has dealt with them. Both ways have to end alike.
it.each([
  ['before the service has answered', false],
  ['after that', true],
])(
  'what somebody has filled in stays, though it was empty for the writer, who corrects the own words %s',
  async (_case, isLate) => {
    await playRounds(1, async ({ service }) => {
      const scene = createScene(service, { type: 'TABLE', from: 'shared' });
      const stored = service.stores.elements.get(scene.id) as StoredElement;
      const tableContent = { data: [['Price', null, null].map((value) => ({ value }))], colWidthsGU: [9, 9, 9] };
      // The table is saved straight into the store before the windows open, so both start with one
      // row that holds "Price" and two empty cells.
      service.stores.elements.save({ ...stored, content: { tableContent } });
      const { ada, bea, until, settle, listDifferences, close } = await openBoards(service, scene);
      // The callback keeps the other fields of the cell and replaces its value alone.
      const write = (col: number, value: string) =>
        updateCell(scene.id, { row: 0, col }, (cell) => ({ ...cell, value }));
      await settle();
      service.cut('ada');
      // The index of each word is its column: Bea writes "Cost" over "Price" and "Elm" into the
      // empty second cell, and Ada, cut off, writes "Sum", "Oak" and "Ash" into all three.
      for (const [col, value] of ['Cost', 'Elm'].entries()) bea.perform(write(col, value));
      await until(pause(1000));
      for (const [col, value] of ['Sum', 'Oak', 'Ash'].entries()) ada.perform(write(col, value));
      if (!isLate) ada.perform(write(1, 'Oaks'));
      service.mend('ada');
      if (isLate) {
        // Nothing left unsent means that the service has taken in Ada's first words, among them
        // the "Oak" that came too late for its cell. Only then does she correct it.
        await until(vi.waitUntil(() => ada.countUnsent() === 0, { interval: 1 }));
        ada.perform(write(1, 'Oaks'));
      }
      await settle();

      const { data } = readTable(service.stores.elements.get(scene.id));
      // Ada saw "Price" and meant to replace it, so her "Sum" stands over "Cost". The second cell
      // was empty for her but filled by the time her word arrived, so "Elm" stays. Nobody else has
      // touched the third, which takes "Ash".
      expect(data[0].map(({ value }) => value)).toEqual(['Sum', 'Elm', 'Ash']);
      // Words that found no place are not dropped silently: Ada's window holds them in their
      // corrected form, "Oaks" and not "Oak" as well. Bea has lost nothing to report, although
      // "Cost" was replaced.
      expect([ada, bea].map((window) => window.getLostText().trim())).toEqual(['Oaks', '']);
      expect(listDifferences()).toEqual([]);
      close();
    });
  },
);

it('shows a row that was put in and filled during an outage only as it is, though more is written there already', async () => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type: 'TABLE', from: 'shared' });
    const { ada, bea, until, settle, close } = await openBoards(service, scene);
    const write = (col: number, value: string) => updateCell(scene.id, { row: 1, col }, (cell) => ({ ...cell, value }));
    // The table with its additional row is worked out from the stored one before the outage, and
    // Ada puts it in as a whole once Bea is cut off.
    const tableContent = insertLines(readTable(service.stores.elements.get(scene.id)), 'row', 1, 1);
    await settle();
    service.cut('bea');
    ada.perform(updateTableElement({ id: scene.id, tableContent }));
    ada.perform(write(0, 'Oak'));
    // Bea writes on the note meanwhile, so her window has changes of its own to send when the
    // connection returns, besides everything it has to catch up on.
    for (const word of ['One', 'Two', 'Three']) bea.write(scene.linkedId, word);
    await until(pause(1000));

    service.mend('bea');
    const seen: unknown[] = [];
    // Ada goes on writing prices from 0 to 79 into the next cell of the row, one every 15 ms, so
    // for about 1.2 seconds new changes to the row keep arriving while Bea catches up. Bea's view
    // is noted after each of them.
    for (let price = 0; price < 80; price++) {
      ada.perform(write(1, `${price}`));
      await until(pause(15));
      seen.push(getTable(bea.getState(), scene.id).data[1]?.[0].value);
    }
    // uniq keeps the values in the order of their first appearance. Bea may see no value at first
    // and then "Oak"; a third value, such as null from a row that is there but not yet filled,
    // would lengthen the list.
    expect(uniq(seen)).toEqual([undefined, 'Oak']);
    close();
  });
});

it('leaves a note that two people select at the same moment to one of them, and the other one knows', async () => {
  await playRounds(4, async ({ service }) => {
    const scene = createScene(service, { type: 'CARD', from: 'shared' });
    const { ada, bea, until, settle, close } = await openBoards(service, scene);
    await settle();
    for (const window of [ada, bea]) {
      window.perform(selectOnlyElements({ ids: [scene.id] }));
      // With 5 ms between them, the second person selects the note almost at once, while word of
      // the first selection may still be on its way.
      await until(pause(5));
    }
    await settle();
    const states = [ada, bea].map((window) => window.getState());
    // The sizes are negated so that the window with the note selected sorts first. The test
    // thereby leaves open who wins: two selections would give 1 and 1 in the next check, none at
    // all 0 and 0, and both fail.
    const [holder, other] = sortBy(states, [(state) => -getSelectedElementIds(state).size]);
    expect([holder, other].map((state) => getSelectedElementIds(state).size)).toEqual([1, 0]);
    // Both sides must agree: the winner's window sees no other holder, and the loser's names the
    // winner's user as the one who has the note.
    expect(getRemoteHolderId(holder, scene.id)).toBeUndefined();
    expect(getEditTakerId(other, scene.id)).toBe(getCurrentUserId(holder));
    close();
  });
});

it('shows nothing on a board that has left it while the window held only the original of a synced copy', async () => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type: 'CARD', from: 'shared' });
    const { elements, ids } = service.stores;
    // Saves an element straight into the store, with Ada as its creator unless the fields say
    // otherwise, and returns the new id so that the next element can refer to it. All three are
    // there before the windows open.
    const add = (fields: Partial<StoredElement>) => {
      const _id = ids.nextElementId();
      elements.save({ _id, content: {}, meta: { creator: 'ada' }, ...fields } as StoredElement);
      return _id;
    };
    const otherId = add({ elementType: 'BOARD', location: onCanvas(scene.homeId), acl: { ada: 31, bea: 15 } });
    const originalId = add({
      elementType: 'CARD',
      location: onCanvas(otherId),
      content: { textContent: toText('Oak') },
    });
    // The copy on the shared board points to the original on the other board, so a window that
    // shows the copy can hold the original without having opened the board it lies on.
    add({ elementType: 'CLONE', location: onCanvas(scene.sharedId), content: { linkTo: originalId } });
    const { ada, bea, until, settle, close } = await openBoards(service, scene, otherId);
    // The original leaves the other board for the private one before Bea goes to the other board,
    // so her window must not place it by what it held of it earlier.
    await until(ada.move(originalId, onCanvas(scene.privateId)));
    await settle();
    await until(bea.visit(otherId));
    expect(bea.list('CARD')).toEqual([]);
    close();
  });
});

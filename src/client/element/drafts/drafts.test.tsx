import { range } from 'es-toolkit';
import { expect, it, vi } from 'vitest';
import { commentsLoad } from '#common/comments/commentActions.ts';
import { convertSimpleStringToTiptapContent as say } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { frameAnnotation } from '#common/drawings/annotations/annotationContent.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { SKETCH_DEFAULT_FRAME } from '#common/drawings/sketches/sketchConstants.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTextContent, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { getErrorNoticeData } from '../../components/error/errorNoticeSelector.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { createElements } from '../actions/elementCreateActions.ts';
import { getLocalCommentInputText } from '../comment/store/commentsInputSelector.ts';
import { getComment } from '../comment/store/commentsSelector.ts';
import { preCommitComment } from '../comment/store/localCommentActions.ts';
import { saveAnnotationPaths } from '../drawing/annotation/annotationEditActions.ts';
import { saveFramedDrawing } from '../drawing/drawingEditor/saveFramedDrawing.ts';
import { getStrokesActions } from '../drawing/refusedStrokes.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getTable } from '../table/tableSelector.ts';
import { bringBackUntouchedDrafts, offerDraftsOfGoneBoard } from './bringBackDrafts.ts';
import { keepDraft, takeDrafts, type UnsavedEdit } from './keepDraft.ts';
import { recoverDrafts } from './recoverDrafts.ts';

const owner = { userId: 'ada', boardId: 'board' };
const location = onCanvas('board');

type Store = ReturnType<typeof createBoardStore>;

/** As older builds have left them, whose edits do not say of which kind they are. */
function leave(edits: object[]) {
  for (const edit of edits) {
    const draft = keepDraft();
    draft.put(owner, edit as UnsavedEdit);
    draft.release();
  }
}

async function recover({ dispatch }: Store, ...edits: object[]) {
  leave(edits);
  const taken = await takeDrafts(owner);
  await dispatch(recoverDrafts(taken, 'board'));
  for (const { draft } of taken) draft.release();
}

const getLostWords = ({ getState }: Store) =>
  (getErrorNoticeData(getState())?.lostTexts ?? []).map((text) => getEditorJsonText(text));

const [STAYS, ERASED, MOVED] = ['stays', 'erased', 'moved'].map((id, row) =>
  strokeThrough(id, [0, 9 * row], [50, 9 * row]),
);
function annotate(paths: (typeof STAYS)[]) {
  const { position, content } = frameAnnotation(paths, 10) ?? {};
  return { location: { ...location, position }, content };
}
const shift = ({ id, points }: typeof MOVED) =>
  strokeThrough(id, [points[0][0] + 20, points[0][1]], [99, points[1][1]]);

it('brings strokes back, but not over those that somebody has moved or erased since', async () => {
  const frame = { width: 200, height: 100 };
  const draw = (...paths: (typeof MOVED)[]) => ({ drawing: createDrawing(paths, frame, () => 'black') });
  const store = createBoardStore(
    { id: 'untouched', elementType: 'SKETCH', location, content: draw(STAYS, ERASED, MOVED) },
    { id: 'changed', elementType: 'SKETCH', location, content: draw(STAYS, shift(ERASED)) },
  );
  const drawn = strokeThrough('new', [0, 50], [50, 50]);
  const edit = (elementId: string) => ({
    target: { elementId, frame, imageRotation: 0 },
    paths: [shift(MOVED), drawn],
    before: [ERASED, MOVED],
    touchedIds: ['erased', 'moved', 'new'],
  });

  await recover(store, edit('untouched'), edit('changed'), edit('deleted'));

  const getPaths = (id: string) => getDrawing(store.element(id))?.paths;
  expect(getPaths('untouched')).toEqual([STAYS, shift(MOVED), drawn]);
  expect(getPaths('changed')).toEqual([STAYS, shift(ERASED), drawn]);
});

it('keeps strokes and unsent comments until their author may draw and comment on the board again', async () => {
  const paths = [strokeThrough('new', [0, 0], [50, 50])];
  const drawing = { target: { gridSize: 10 }, paths, before: [], touchedIds: ['new'] };
  const comment = { inputId: 'thread', text: say('Half') };
  const open = (permissions: number) =>
    createBoardStore(
      { id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: permissions } },
      { id: 'thread', elementType: 'COMMENT_THREAD', location },
    );
  const look = ({ getState }: Store) => [
    getElements(getState()).size,
    getEditorJsonText(getLocalCommentInputText(getState(), { _id: 'thread' })),
  ];

  const reader = open(PERMISSION_VALUES.READ_ONLY);
  await recover(reader, drawing, comment);
  const editor = open(PERMISSION_VALUES.FULL_ACCESS);
  await recover(editor);
  expect([reader, editor].map(look)).toEqual([
    [2, ''],
    [3, 'Half'],
  ]);
});

it('draws strokes that were refused as soon as their author may draw again', async () => {
  const frame = { width: 200, height: 100 };
  const open = () =>
    createBoardStore(
      { id: 'sketch', elementType: 'SKETCH', location, content: { drawing: createDrawing([STAYS], frame) } },
      { id: 'loops', elementType: 'ANNOTATION', ...annotate([STAYS]) },
    );
  const [refused, allowed] = [open(), open()];
  const getStrokes = ({ getState }: Store) =>
    [...getElements(getState()).values()].map((element) => getDrawing(element)?.paths.map(({ id }) => id) ?? []);

  refused.dispatch(saveAnnotationPaths([MOVED], { boardId: 'board', gridSize: 10 }, ['moved']));
  const loops = { boardId: 'board', elementId: 'loops', gridSize: 10 };
  refused.dispatch(saveAnnotationPaths([STAYS, ERASED], loops, ['erased']));
  refused.dispatch(saveFramedDrawing([STAYS, ERASED], { elementId: 'sketch', frame, imageRotation: 0 }, ['erased']));
  const strokes = refused.dispatched.flatMap(getStrokesActions);
  await recover(allowed, ...strokes.map((refusedStrokes) => ({ refusedStrokes })));

  expect(getStrokes(allowed)).toEqual([[], ['stays', 'erased'], ['stays', 'erased'], ['moved']]);
  expect(getStrokes(allowed)).toEqual(getStrokes(refused));
});

it('makes a refused sketch anew, under its strokes, as soon as its author may draw again', async () => {
  const [refused, allowed] = [createBoardStore(), createBoardStore()];
  const target = { elementId: 'sketch', frame: { width: 200, height: 100 }, imageRotation: 0 };
  refused.dispatch(createElements({ elements: [{ id: 'sketch', elementType: 'SKETCH', location, content: {} }] }));
  refused.dispatch(saveFramedDrawing([STAYS], target, ['stays']));
  refused.dispatch(saveFramedDrawing([STAYS, MOVED], target, ['moved']));
  const strokes = refused.dispatched.flatMap(getStrokesActions).toReversed();
  await recover(allowed, ...strokes.map((refusedStrokes) => ({ refusedStrokes })));

  expect(getElements(allowed.getState()).size).toBe(2);
  expect(
    getDrawing(allowed.element('sketch'))
      ?.paths.map(({ id }) => id)
      .sort(),
  ).toEqual(['moved', 'stays']);
});

it('puts strokes that are too many for their sketch into another one beside it', async () => {
  const { getState, ...store } = createBoardStore({ id: 'sketch', elementType: 'SKETCH', location, content: {} });
  const points = Array(1000).fill([1000.5, 1000.5, 0]);
  const paths = range(200).map((id) => ({ ...strokeThrough(`${id}`), points }));
  const target = { elementId: 'sketch', frame: SKETCH_DEFAULT_FRAME, imageRotation: 0 };
  await recover({ getState, ...store }, { target, paths, before: [], touchedIds: paths.map(({ id }) => id) });

  const drawings = [...getElements(getState()).values()].flatMap((element) => getDrawing(element) ?? []);
  expect(drawings).toHaveLength(2);
  expect(drawings.flatMap((drawing) => drawing.paths.map(({ id }) => id))).toEqual(paths.map(({ id }) => id));
});

it('brings words back into what is as it was, and offers those that have lost their place', async () => {
  const store = createBoardStore(
    { id: 'shed', elementType: 'BOARD', location, content: { title: 'Shed' } },
    { id: 'barn', elementType: 'BOARD', location, content: { title: 'Barn' } },
    { id: 'note', elementType: 'CARD', location, content: { textContent: say('Milk and tea') } },
    { id: 'original', elementType: 'CARD', location, content: { textContent: say('Milk and tea') } },
    { id: 'copy', elementType: 'CLONE', location, content: { linkTo: 'original' } },
  );
  const rename = (elementId: string, title: string) => ({ elementId, changes: { title }, before: { title: 'Shed' } });
  const write = { changes: { textContent: say('Cold milk') }, before: { textContent: say('Milk') } };

  await recover(
    store,
    rename('shed', 'Hut'),
    rename('barn', 'Hall'),
    { elementId: 'note', ...write },
    { elementId: 'copy', ...write },
  );

  expect([getTitle(store.element('shed')), getTitle(store.element('barn'))]).toEqual(['Hut', 'Barn']);
  for (const id of ['note', 'original'])
    expect(getEditorJsonText(getTextContent(store.element(id)))).toBe('Cold milk and tea');
  expect(getLostWords(store)).toEqual(['Hall']);
});

it('puts back without the service what is still as its editor knew it, and leaves all else for later', async () => {
  const frame = { width: 200, height: 100 };
  const toTable = (...cells: string[]): TableContent => ({
    data: [cells.map((value) => ({ value }))],
    colWidthsGU: [12, 12],
  });
  const hold = (suffix: string, text: string, cell: string, stroke: typeof MOVED) => [
    { id: `note${suffix}`, elementType: 'CARD' as const, location, content: { textContent: say(text) } },
    { id: `table${suffix}`, elementType: 'TABLE' as const, location, content: { tableContent: toTable('Oak', cell) } },
    {
      id: `sketch${suffix}`,
      elementType: 'SKETCH' as const,
      location,
      content: { drawing: createDrawing([stroke], frame, () => 'black') },
    },
  ];
  const store = createBoardStore(...hold('', 'Milk', 'Elm', MOVED), ...hold(' of others', 'Tea', 'Fir', shift(MOVED)), {
    id: 'thread',
    elementType: 'COMMENT_THREAD',
    location,
  });
  const edit = (suffix: string) => [
    { elementId: `note${suffix}`, changes: { textContent: say('Cold milk') }, before: { textContent: say('Milk') } },
    { elementId: `table${suffix}`, base: toTable('Oak', 'Elm'), edited: toTable('Ash', 'Elm') },
    {
      target: { elementId: `sketch${suffix}`, frame, imageRotation: 0 },
      paths: [strokeThrough('new', [0, 50], [50, 50])],
      before: [MOVED],
      touchedIds: ['moved', 'new'],
    },
    { inputId: `thread${suffix}`, text: say('Half') },
  ];
  leave([...edit(''), ...edit(' of others')]);

  await store.dispatch(bringBackUntouchedDrafts('board'));

  const look = (suffix: string) => [
    getEditorJsonText(getTextContent(store.element(`note${suffix}`))),
    getTable(store.getState(), `table${suffix}`).data[0].map(({ value }) => value),
    getDrawing(store.element(`sketch${suffix}`))?.paths.map(({ id }) => id),
    getEditorJsonText(getLocalCommentInputText(store.getState(), { _id: `thread${suffix}` })),
  ];
  expect(look('')).toEqual(['Cold milk', ['Ash', 'Elm'], ['new'], 'Half']);
  expect(look(' of others')).toEqual(['Tea', ['Oak', 'Fir'], ['moved'], '']);
  const left = await takeDrafts(owner);
  for (const { draft } of left) draft.end();
  expect(left.map((draft) => draft.edit)).toMatchObject(edit(' of others'));
});

it('offers the words that were written on a board which is gone', async () => {
  const store = createBoardStore();
  const draft = keepDraft();
  draft.put({ ...owner, boardId: 'gone' }, { kind: 'comment', inputId: 'thread', text: say('Half') });
  draft.release();
  await store.dispatch(offerDraftsOfGoneBoard('gone'));
  expect(getLostWords(store)).toEqual(['Half']);
});

it('brings comments back: unsent ones of one thread into its field, and the new words of a posted one', async () => {
  const store = createBoardStore({ id: 'thread', elementType: 'COMMENT_THREAD', location });
  const posted = (_id: string) => ({ _id, threadId: 'thread', userId: 'ada', text: say(_id), createdAt: 1 });
  store.dispatch(commentsLoad({ comments: { oak: posted('oak'), elm: posted('elm') } }));
  store.dispatch(preCommitComment({ _id: 'thread', text: say('First') }));

  await recover(
    store,
    { inputId: 'thread', text: say('Second') },
    { inputId: 'gone', text: say('Third') },
    { inputId: 'oak', text: say('pine'), before: say('oak') },
    { inputId: 'elm', text: say('fir'), before: say('ash') },
  );

  const unsent = getLocalCommentInputText(store.getState(), { _id: 'thread' });
  expect(getEditorJsonText(unsent).split('\n').sort()).toEqual(['First', 'Second']);
  expect(['oak', 'elm'].map((_id) => getEditorJsonText(getComment(store.getState(), { _id })?.text))).toEqual([
    'pine',
    'elm',
  ]);
  expect(getLostWords(store).sort()).toEqual(['Third', 'fir']);
});

it('gives each draft once, and none whose editor is open', async () => {
  const edit = { kind: 'comment' as const, inputId: 'thread', text: say('Half') };
  const [open, left] = [keepDraft(), keepDraft()];
  for (const draft of [open, left]) draft.put(owner, edit);
  left.release();

  const taken = (await Promise.all([takeDrafts(owner), takeDrafts(owner)])).flat();
  expect(taken.map((draft) => draft.edit)).toEqual([edit]);
  for (const { draft } of [...taken, { draft: open }]) draft.end();
  expect(await takeDrafts(owner)).toEqual([]);
});

it('leaves a draft to the tab that has just taken it on', async () => {
  const connected = new Set<string>();
  const bens = { userId: 'ben', boardId: 'board' };
  const answer = (event: 'onsuccess' | 'onblocked', result?: object) => {
    const request: Record<string, unknown> = { result };
    setTimeout(() => (request[event] as () => void)());
    return request;
  };
  vi.stubGlobal('indexedDB', {
    open: (name: string) => answer('onsuccess', connected.add(name)),
    deleteDatabase: (name: string) => answer(connected.has(name) ? 'onblocked' : 'onsuccess'),
  });
  const openTab = async () => {
    vi.resetModules();
    return import('./keepDraft.ts');
  };
  const [gone, first, second] = [await openTab(), await openTab(), await openTab()];
  // That tab has ended, and its connection with it.
  gone.keepDraft().put(bens, { kind: 'comment', inputId: 'thread', text: say('Half') });
  await vi.waitFor(() => expect(connected.size).toBe(1));
  await gone.takeDrafts(bens);
  connected.clear();

  expect(await first.takeDrafts(bens)).toHaveLength(1);
  expect(await second.takeDrafts(bens)).toEqual([]);
});

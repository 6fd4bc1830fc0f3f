// Whatever one person does and takes back, what another has put into it meanwhile stays within that person's reach. Every
// kind of step is played against every kind of work.
import { omitBy } from 'es-toolkit';
import { beforeAll, expect, it } from 'vitest';
import { saveFramedDrawing } from '#client/element/drawing/drawingEditor/saveFramedDrawing.ts';
import { updateCell, updateTableElement } from '#client/element/table/tableActions.ts';
import { getTable } from '#client/element/table/tableSelector.ts';
import { setTaskCompletion } from '#client/element/task/taskActions.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { StoredElementType } from '#common/elements/elementTypes.ts';
import { inList } from '#common/elements/testing/elementBuilder.ts';
import { elementIsInterestingForTrash } from '#common/elements/utils/elementTrashUtils.ts';
import type { Reaction } from '#common/reactions/reactionModel.ts';
import { getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';
import { insertLines } from '#common/table/tableStructureUtils.ts';
import { isEmpty } from '#common/utils/immutableHelper.ts';
import type { StoredElement } from '#server/app/components/elementStore/elementRows.ts';
import { chooseCases } from '../support/chooseCases.ts';
import { pause } from '../support/fastTime.ts';
import type { PlainWindow } from '../support/plainWindow.ts';
import { playRounds } from '../support/playRounds.ts';
import type { SteppedService } from '../support/steppedService.ts';
import { createScene, loadWindows, openBoards } from '../support/twoWindows.ts';
import { UNDO_STEPS, WORKS } from '../support/undoSteps.ts';
import { toStroke } from '../support/workKinds.ts';

/** When the other person works: before the undos, or between one and the redo. */
const TURNS = ['work, undo', 'work, undo, redo', 'work, undo, redo, undo', 'undo, work, redo'] as const;

type Pair = {
  step: string;
  type: StoredElementType;
  from: 'shared' | 'private';
  work: string;
  turn: (typeof TURNS)[number];
  /** Whether the window that undoes has heard of the work. */
  isHeard: boolean;
};

/** Where nobody has done anything, everything goes back to how it was. */
const NOTHING = 'nothing';

const ALL_PAIRS: Pair[] = Object.entries(UNDO_STEPS).flatMap(([step, { types, becomes = [], from: places }]) => {
  const fits = (type: StoredElementType, work: string) =>
    [type, ...becomes].some((each) => WORKS[work].types.includes(each));
  return types.flatMap((type) =>
    places.flatMap((from): Pair[] => [
      { step, type, from, work: NOTHING, turn: 'work, undo', isHeard: true },
      ...Object.keys(WORKS)
        .filter((work) => fits(type, work))
        .flatMap((work) =>
          TURNS.slice(0, WORKS[work].isNone && 1).flatMap((turn) =>
            [true, false].map((isHeard) => ({ step, type, from, work, turn, isHeard })),
          ),
        ),
    ]),
  );
});

const describePair = ({ step, type, from, work, turn, isHeard }: Pair) =>
  `${step}: ${type} from ${from}; ${work}; ${turn}${isHeard ? '' : ', unheard'}`;

beforeAll(loadWindows);

/** Whether somebody who has the board finds the piece on it, in it, or in a trash that shows what it stands in. */
function isWithinReach({ stores: { elements, comments } }: SteppedService, boardId: ElementId, piece: string): boolean {
  return elements.getChildren(boardId).some((element) => {
    const { _id, elementType, location, content } = element;
    if (location?.section === 'DELETED') return false;
    const said = comments.getOfThread(_id).filter(({ isDeleted }) => !isDeleted);
    const hasChildren = elements.getChildren(_id).some((child) => child.location?.section !== 'DELETED');
    const isListed = elementIsInterestingForTrash(element, { hasChildren, hasComments: said.length > 0 });
    if (location?.section === 'TRASH' && !isListed) return false;
    const original = content?.linkTo ? elements.get(content.linkTo) : undefined;
    const words = JSON.stringify([content, elementType === 'CLONE' && original?.content, said]);
    return words.includes(piece) || isWithinReach({ stores: { elements, comments } } as never, _id, piece);
  });
}

async function playPair(service: SteppedService, pair: Pair) {
  const scene = createScene(service, pair);
  const { ada, bea, until, settle, listDifferences, close } = await openBoards(service, scene, scene.boardId);
  // A field that is taken back stays as null or false, which reads like none.
  const describe = () => {
    const { elementType, location, content } = service.stores.elements.get(scene.id) as StoredElement;
    const place = [location?.parentId, location?.section, location?.position?.x, location?.position?.y];
    // A table gets names for its lines, and a width, once somebody has edited it.
    const own = { ...content, width: elementType === 'TABLE' ? null : content?.width };
    const entered = omitBy(own, (value) => isEmpty(value));
    return JSON.stringify([elementType, place, entered], (key, value) => (key === 'lineIds' ? undefined : value));
  };
  const before = describe();
  const subject = (await until(UNDO_STEPS[pair.step].act({ ...scene, window: ada }))) ?? scene.id;
  await settle();
  const isDone = !!service.stores.elements.get(subject);

  let piece: string | undefined;
  async function work() {
    const { types, enter } = WORKS[pair.work];
    // She would be refused where she has no right any more, and is offered her words.
    await settle();
    if (!bea.list(...types).includes(subject)) return;
    if (!pair.isHeard) service.cut('ada');
    piece = (await until(enter(bea, subject, 'his words'))) ?? 'his words';
    await until(pause(1000));
  }
  for (const act of pair.turn.split(', ')) {
    if (act === 'work') await work();
    else {
      ada[act as 'undo' | 'redo']();
      await until(pause(300));
      if (pair.isHeard) await settle();
    }
  }
  service.mend('ada');
  await settle();
  await until(pause(6000));

  const isKept = piece === undefined || isWithinReach(service, scene.sharedId, piece);
  const differences = listDifferences();
  close();
  const isRefused = ada.getUndoNotice() !== null;
  return { isDone, hasWorked: piece !== undefined, isKept, isRefused, differences, isUndone: describe() === before };
}

it('keeps what others have put in within their reach', { timeout: 3_000_000 }, async () => {
  const chosen = chooseCases(ALL_PAIRS, describePair, 97);
  const faults: string[] = [];
  let played = 0;
  await playRounds(1, async ({ service }) => {
    for (const pair of chosen) {
      const { isDone, hasWorked, isKept, isRefused, differences, isUndone } = await playPair(service, pair).catch(
        (error) => {
          console.log(describePair(pair), error);
          throw error;
        },
      );
      if (!isDone) faults.push(`not done: ${describePair(pair)}`);
      if (!hasWorked && pair.work !== NOTHING) continue;
      played++;
      if (pair.work === NOTHING && !isUndone) faults.push(`not undone: ${describePair(pair)}`);
      const { isNone } = WORKS[pair.work];
      if (isNone && isRefused) faults.push(`refused: ${describePair(pair)}`);
      if (!isNone && !isKept) faults.push(`lost: ${describePair(pair)}`);
      if (differences.length > 0)
        faults.push(`differs: ${describePair(pair)}: ${differences.join(' | ').slice(0, 300)}`);
    }
  });
  console.log(`${played} of ${chosen.length} pairs, ${faults.length} faults`);
  expect(faults).toEqual([]);
});

const write = (words: string) => (window: PlainWindow, id: ElementId) => void window.write(id, words);
const tick = (isComplete: boolean) => (window: PlainWindow, id: ElementId) =>
  window.perform(setTaskCompletion({ id, isComplete }));
const fillCell = (value: string) => (window: PlainWindow, id: ElementId) => window.enter('tableContent', id, value, 0);
const putAt = (score: number) => (window: PlainWindow, id: ElementId) =>
  window.move(id, inList(window.getParentId(id), score));
const convert = (window: PlainWindow, id: ElementId) => window.convert(id);
const draw = (stroke: string) => (window: PlainWindow, id: ElementId) => window.enter('drawing', id, stroke, 0);
const react = (window: PlainWindow, id: ElementId) => window.enter('reactions', id, '+1', 0);

type Deed = (window: PlainWindow, id: ElementId) => unknown;

type Ending = [string, StoredElementType, Deed[], Deed, (element: StoredElement) => unknown, unknown];

it.for<Ending>([
  ['a tick', 'TASK', [tick(true), tick(false)], tick(true), ({ content }) => content?.isComplete, true],
  [
    'a cell',
    'TABLE',
    [fillCell('5'), fillCell('6')],
    fillCell('5'),
    (table) => getTableContent(table)?.data[0][0].value,
    '5',
  ],
  ['a place in a list', 'TASK', [putAt(900)], putAt(500), ({ location }) => location?.position?.score, 500],
  [
    'a board that was a column',
    'COLUMN',
    [convert],
    (window, id) => window.visit(id),
    (board) => board.elementType,
    'BOARD',
  ],
  [
    'a reaction',
    'CARD',
    [react],
    react,
    ({ content = {} }) => (content.reactions as Reaction[]).map(({ userId }) => userId),
    ['bea'],
  ],
  [
    'a stroke',
    'SKETCH',
    [draw('hers')],
    draw('his'),
    (sketch) => getDrawing(sketch)?.paths.map(({ id }) => id),
    ['his'],
  ],
])('leaves %s as somebody else has had it last, however often it is undone', async (row) => {
  const [, type, deeds, others, read, expected] = row;
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type, from: 'shared' });
    const { ada, bea, until, settle, listDifferences, close } = await openBoards(service, scene);
    for (const deed of deeds) {
      await until(deed(ada, scene.id));
      await settle();
    }
    await until(others(bea, scene.id));
    await settle();
    for (const _deed of deeds) {
      ada.undo();
      await settle();
    }
    expect(read(service.stores.elements.get(scene.id) as StoredElement)).toEqual(expected);
    expect(listDifferences()).toEqual([]);
    close();
  });
});

it('brings back no stroke that somebody else has erased', async () => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type: 'SKETCH', from: 'shared' });
    const { ada, bea, settle, listDifferences, close } = await openBoards(service, scene);
    const target = { elementId: scene.id, frame: { width: 100, height: 100 }, imageRotation: 0 };
    const [mouth, nose] = ['mouth', 'nose'].map(toStroke);
    ada.perform(saveFramedDrawing([mouth, nose], target, ['mouth', 'nose']));
    await settle();
    bea.perform(saveFramedDrawing([nose], target, ['mouth']));
    await settle();
    for (const replay of ['undo', 'redo'] as const) {
      ada[replay]();
      await settle();
    }
    expect(getDrawing(service.stores.elements.get(scene.id))?.paths.map(({ id }) => id)).toEqual(['nose']);
    expect(listDifferences()).toEqual([]);
    close();
  });
});

it('takes back a picture to which another window has added its palette', async () => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type: 'IMAGE', from: 'shared' });
    const { ada, bea, settle, listDifferences, close } = await openBoards(service, scene);
    ada.enter('image', scene.id, 'elm.png', 0);
    await settle();
    WORKS['what a window adds by itself'].enter(bea, scene.id, '');
    await settle();
    ada.undo();
    await settle();
    expect(service.stores.elements.get(scene.id)?.content?.image?.original).toBe('oak.png');
    expect(listDifferences()).toEqual([]);
    close();
  });
});

it('gives back a formula whose cells somebody else has moved on', async () => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type: 'TABLE', from: 'shared' });
    const { ada, bea, settle, listDifferences, close } = await openBoards(service, scene);
    const read = () => getTableContent(service.stores.elements.get(scene.id))?.data.at(-1)?.[1].value;
    for (const value of ['=A1*2', '5']) {
      ada.perform(updateCell(scene.id, { row: 0, col: 1 }, (cell) => ({ ...cell, value })));
      await settle();
    }
    const tableContent = insertLines(getTable(bea.getState(), scene.id), 'row', 0, 1);
    bea.perform(updateTableElement({ id: scene.id, tableContent }));
    await settle();
    ada.undo();
    await settle();
    expect(read()).toBe('=A2*2');
    expect(listDifferences()).toEqual([]);
    close();
  });
});

it.each([true, false])('puts words back where they stood, though others have gone on: heard of %s', async (isHeard) => {
  await playRounds(1, async ({ service }) => {
    const scene = createScene(service, { type: 'CARD', from: 'shared' });
    const { ada, bea, until, settle, listDifferences, close } = await openBoards(service, scene);
    await until(write('Ada was here.')(ada, scene.id));
    await settle();
    ada.undo();
    await settle();
    if (!isHeard) service.cut('ada');
    await until(write('Bea too.')(bea, scene.id));
    await until(pause(1000));
    ada.redo();
    await until(pause(300));
    service.mend('ada');
    await settle();
    expect(getEditorJsonText(service.stores.elements.get(scene.id)?.content?.textContent)).toBe(
      'Oak. Ada was here. Bea too.',
    );
    expect(listDifferences()).toEqual([]);
    close();
  });
});

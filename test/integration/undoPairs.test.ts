// Whatever one person does and takes back, what another has put into it meanwhile stays within that person's reach. Every
// kind of step is played against every kind of work: a part of the pairs in each test run, and all of them with
// QUORVINE_UNDO_PAIRS=all, or those whose name holds the given words.
import { beforeAll, expect, it, vi } from 'vitest';
import type { ElementId } from '#common/elements/elementModel.ts';
import { createElementObject, getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import type { ElementType, StoredElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createFastTime, pause } from '../support/fastTime.ts';
import type { openPlainWindow } from '../support/plainWindow.ts';
import { playRounds } from '../support/playRounds.ts';
import type { SteppedService } from '../support/steppedService.ts';
import { SAMPLES, UNDO_STEPS, WORKS } from '../support/undoSteps.ts';

const CHOICE = process.env.QUORVINE_UNDO_PAIRS ?? '';

/** When the other person works: before the undo, or between it and the redo. */
const TURNS = ['work, undo', 'work, undo, redo', 'undo, work, redo'] as const;

type Pair = {
  step: string;
  type: StoredElementType;
  from: 'shared' | 'private';
  work: string;
  turn: (typeof TURNS)[number];
  /** Whether the window that undoes has heard of the work. */
  isHeard: boolean;
};

const ALL_PAIRS: Pair[] = Object.entries(UNDO_STEPS).flatMap(([step, { types, becomes = [], from: places }]) =>
  types.flatMap((type) =>
    places.flatMap((from) =>
      Object.keys(WORKS)
        .filter((work) => [type, ...becomes].some((each) => WORKS[work].types.includes(each)))
        .flatMap((work) =>
          TURNS.flatMap((turn) => [true, false].map((isHeard) => ({ step, type, from, work, turn, isHeard }))),
        ),
    ),
  ),
);

const describePair = ({ step, type, from, work, turn, isHeard }: Pair) =>
  `${step}: ${type} from ${from}; ${work}; ${turn}${isHeard ? '' : ', unheard'}`;

let openWindows: (typeof openPlainWindow)[];

beforeAll(async () => {
  openWindows = [];
  for (const _window of ['ada', 'bea']) {
    vi.resetModules();
    openWindows.push((await import('../support/plainWindow.ts')).openPlainWindow);
  }
});

function createScene({ stores: { ids, elements } }: SteppedService, { type, from }: Pair) {
  const add = (elementType: string, location: object | undefined, content: object, acl?: object) => {
    const _id = ids.nextElementId();
    const whole = createElementObject({ id: _id, elementType: elementType as ElementType, content })?.content;
    elements.save({ _id, elementType, location, content: whole, meta: { creator: 'ada' }, acl } as never);
    return _id;
  };
  const homeId = add('BOARD', undefined, { title: 'Home' }, { ada: 31 });
  const sharedId = add('BOARD', onCanvas(homeId), { title: 'Shared' }, { ada: 31, bea: 15 });
  const privateId = add('BOARD', onCanvas(homeId), { title: 'Private' }, { ada: 31 });
  const columnId = add('COLUMN', onCanvas(sharedId, 200), { title: 'Column' });
  const boardId = from === 'shared' ? sharedId : privateId;
  const linkedId =
    type === 'ALIAS'
      ? add('BOARD', onCanvas(sharedId, 300), {})
      : add('CARD', onCanvas(boardId, 300), SAMPLES.CARD(''));
  const listId = type === 'TASK' ? add('TASK_LIST', onCanvas(boardId, 5, 5), {}) : '';
  const id = add(type, listId ? inList(listId) : onCanvas(boardId, 5, 5), SAMPLES[type](linkedId));
  return { homeId, sharedId, privateId, columnId, boardId, id };
}

/** Whether somebody who has the board finds the piece on it, in it, or in a trash that shows what it stands in. */
function isWithinReach({ stores: { elements, comments } }: SteppedService, boardId: ElementId, piece: string): boolean {
  return elements.getChildren(boardId).some((element) => {
    const { _id, elementType, location, content } = element;
    if (location?.section === 'DELETED') return false;
    if (location?.section === 'TRASH' && !getElementTypeDefinition(elementType)?.isWorthRestoring(element))
      return false;
    const original = content?.linkTo ? elements.get(content.linkTo) : undefined;
    const words = JSON.stringify([
      content,
      elementType === 'CLONE' && original?.content,
      comments.getOfThread(_id).filter(({ isDeleted }) => !isDeleted),
    ]);
    return words.includes(piece) || isWithinReach({ stores: { elements, comments } } as never, _id, piece);
  });
}

async function playPair(service: SteppedService, pair: Pair) {
  const scene = createScene(service, pair);
  const { homeId, sharedId, boardId } = scene;
  const [ada, bea] = ['ada', 'bea'].map((userId, index) =>
    openWindows[index]({
      userId,
      clientId: `${index}${homeId.slice(-5)}`,
      createClient: service.createClient,
      onReplay() {},
      onDelete() {},
    }),
  );
  const { runUntil, runThrough } = createFastTime();
  const settle = async () => {
    await runUntil(() => [ada, bea].every((window) => window.countUnsent() === 0));
    await runThrough(pause(1500));
  };
  ada.start();
  bea.start();
  await runThrough(Promise.all([ada.visit(boardId), bea.visit(sharedId)]));

  const answerOf = async (deed: unknown) => {
    const answer = Promise.resolve(deed);
    await runThrough(answer);
    return (await answer) as string | undefined;
  };
  const subject = (await answerOf(UNDO_STEPS[pair.step].act({ ...scene, window: ada }))) ?? scene.id;
  await settle();

  let piece: string | undefined;
  async function work() {
    const { types, enter } = WORKS[pair.work];
    // She would be refused where she has no right any more, and is offered her words.
    await settle();
    if (!bea.list(...types).includes(subject)) return;
    if (!pair.isHeard) service.cut('ada');
    piece = (await answerOf(enter(bea, subject, 'his words'))) ?? 'his words';
    await runThrough(pause(1000));
  }
  for (const act of pair.turn.split(', ')) {
    if (act === 'work') await work();
    else {
      ada[act as 'undo' | 'redo']();
      await runThrough(pause(300));
      if (pair.isHeard) await settle();
    }
  }
  service.mend('ada');
  await settle();
  await runThrough(pause(6000));

  const isKept = piece === undefined || isWithinReach(service, sharedId, piece);
  const differences = [ada, bea].flatMap((window) => window.listDifferences(service.stores.elements.get));
  const notice = ada.getUndoNotice();
  ada.close();
  bea.close();
  return { hasWorked: piece !== undefined, isKept, differences, notice };
}

it('keeps what others have put in within their reach', { timeout: 3_000_000 }, async () => {
  const [, part, parts] = CHOICE.match(/^(\d+)\/(\d+)$/) ?? ['', 1, CHOICE ? 1 : 97];
  const words = CHOICE === 'all' || /^\d/.test(CHOICE) ? '' : CHOICE;
  const chosen = ALL_PAIRS.filter((pair) => describePair(pair).includes(words)).filter(
    (_pair, index) => index % Number(parts) === Number(part) - 1,
  );
  const faults: string[] = [];
  let played = 0;
  await playRounds(1, async ({ service }) => {
    for (const pair of chosen) {
      const { hasWorked, isKept, differences } = await playPair(service, pair).catch((error) => {
        console.log(describePair(pair), error);
        throw error;
      });
      if (!hasWorked) continue;
      played++;
      if (!isKept) faults.push(`lost: ${describePair(pair)}`);
      if (differences.length > 0)
        faults.push(`differs: ${describePair(pair)}: ${differences.join(' | ').slice(0, 300)}`);
    }
  });
  console.log(`${played} of ${chosen.length} pairs, ${faults.length} faults`);
  expect(faults).toEqual([]);
});

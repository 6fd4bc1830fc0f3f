// Two windows and the service's rules in one process, by a clock of their own: what a browser needs an hour for takes
// minutes here. QUORVINE_DRILL_ROUNDS has it play more rounds, from QUORVINE_DRILL_SEED on.
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createDice, type Roll } from '#common/testing/dice.ts';
import type { DrawnWindow, openDrawnWindow } from '../support/drawnWindow.ts';
import { openSteppedService, type SteppedService } from '../support/steppedService.ts';

const ROUNDS = Number(process.env.QUORVINE_DRILL_ROUNDS ?? 25);
const FIRST_SEED = Number(process.env.QUORVINE_DRILL_SEED ?? 1);

const PEOPLE = ['ada', 'bea'];
const ROWS = [4, 14, 24];
const COLUMNS = [4, 60];
const ENDINGS = ['calls the printer', 'calls the plumber', 'calls the plumber and the printer', 'waters the oak'];
const FRAME = 20;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const { setImmediate: waitForPromises } = globalThis;

let openWindows: (typeof openDrawnWindow)[];

beforeAll(async () => {
  const load = async () => {
    vi.resetModules();
    return (await import('../support/drawnWindow.ts')).openDrawnWindow;
  };
  openWindows = [await load(), await load()];
});

function addBoard({ stores: { ids, elements } }: SteppedService) {
  const boardId = ids.nextElementId();
  const acl = Object.fromEntries(PEOPLE.map((userId) => [userId, 31]));
  elements.save({ _id: boardId, elementType: 'BOARD', location: onCanvas('home'), content: {}, meta: {}, acl });
  const noteIds = ROWS.map((row) => {
    const _id = ids.nextElementId();
    const content = { textContent: convertSimpleStringToTiptapContent(`Row ${row}.`) };
    elements.save({ _id, elementType: 'CARD', location: onCanvas(boardId, COLUMNS[0], row), content, meta: {} });
    return _id;
  });
  return { boardId, noteIds };
}

type Round = {
  roll: Roll;
  noteIds: string[];
  /** What a hand has put somewhere may lie on what another hand has put there. */
  idsMovedByHand: Set<string>;
  /** Each sentence, with whether it has been taken back since. */
  sentences: Map<string, 'standing' | 'taken back'>;
  say(text: string): void;
};

/** One of the two, who does one thing after another until it is told to stop. */
function createPerson(name: string, window: DrawnWindow, round: Round) {
  const { roll, noteIds, idsMovedByHand, sentences, say } = round;
  const own: string[] = [];
  const isShown = (id: string) => window.listNotes().some((note) => note.id === id);
  /** A redo follows only an undo of this person's words: any other could put a note into the trash again. */
  let canRedo = false;

  function replay(kind: 'undo' | 'redo') {
    const before = window.getAllText();
    window[kind]();
    const after = window.getAllText();
    const changed = own.filter((words) => before.includes(words) !== after.includes(words));
    for (const words of changed) sentences.set(words, after.includes(words) ? 'standing' : 'taken back');
    return changed.length > 0;
  }

  const deeds = {
    async write(id: string) {
      const words = `${name} ${sentences.size} ${ENDINGS[roll(ENDINGS.length)]}.`;
      const choice = roll(100);
      const isAtEnd = choice % 3 === 0;
      window.write(id, isAtEnd ? ` ${words}` : `${words} `, (text) => {
        const starts = [0, ...[...text.matchAll(/(?<=\. )/g)].map(({ index }) => index)];
        return isAtEnd ? text.length : starts[choice % starts.length];
      });
      await pause(roll(500));
      if (isShown(id)) {
        window.save();
        own.push(words);
        sentences.set(words, 'standing');
      }
      window.leave();
    },
    async undo() {
      const hasChanged = replay('undo');
      await pause(roll(300));
      return hasChanged;
    },
    async redo() {
      if (canRedo) replay('redo');
    },
    async react(id: string) {
      window.react(id);
    },
    async trash(id: string) {
      window.trash(id);
      for (let tries = 0; tries < 30 && !isShown(id); tries++) {
        await pause(100 + roll(500));
        replay('undo');
      }
    },
    async move(id: string) {
      idsMovedByHand.add(id);
      window.moveToClearPlace(id, COLUMNS[roll(COLUMNS.length)], roll(30));
    },
  };
  const choices = [
    'write',
    'write',
    'write',
    'write',
    'undo',
    'undo',
    'undo',
    'redo',
    'react',
    'trash',
    'move',
  ] as const;

  return async () => {
    const deed = roll(40) === 0 ? 'move' : choices[roll(choices.length)];
    const id = noteIds[roll(noteIds.length)];
    if (!isShown(id)) return;
    say(`${name}: ${deed} ${noteIds.indexOf(id)}`);
    canRedo = (await deeds[deed](id)) === true;
  };
}

async function playRound(service: SteppedService, roll: Roll) {
  const { boardId, noteIds } = addBoard(service);
  const frames: (() => void)[] = [];
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => frames.push(callback));
  const log: string[] = [];
  const start = Date.now();
  const say = (text: string) => void log.push(`${Date.now() - start} ${text}`);
  const windows = PEOPLE.map((userId, index) =>
    openWindows[index]({ userId, boardId, createClient: service.createClient }),
  );

  async function runUntil(isDone: () => boolean, limit = 120_000) {
    for (let time = 0; time < limit && !isDone(); time += FRAME) {
      for (const callback of frames.splice(0)) callback();
      for (const window of windows) window.draw();
      vi.advanceTimersByTime(FRAME);
      await new Promise((resolve) => waitForPromises(resolve));
    }
  }
  async function runThrough(work: Promise<unknown>) {
    let isDone = false;
    const end = work.finally(() => {
      isDone = true;
    });
    await runUntil(() => isDone);
    await end;
  }
  await runThrough(Promise.all(windows.map((window) => window.open())));

  const round: Round = { roll, noteIds, idsMovedByHand: new Set(), sentences: new Map(), say };
  const pace = 50 + roll(1000);
  let isOver = false;
  const work = windows.map(async (window, index) => {
    const act = createPerson(PEOPLE[index], window, round);
    while (!isOver) {
      await act();
      await pause(roll(pace));
    }
  });
  async function disturb() {
    for (let outage = 0; outage < 3; outage++) {
      const userId = PEOPLE[roll(PEOPLE.length)];
      await pause(1000 + roll(2000));
      service.cut(userId);
      say(`${userId} is cut off`);
      await pause(500 + roll(3000));
      service.mend(userId);
    }
    isOver = true;
  }
  await runThrough(Promise.all([disturb(), ...work]));
  await runUntil(() => windows.every((window) => window.countUnsent() === 0));
  await runThrough(pause(5000));

  const stored = noteIds
    .map((id) => service.stores.elements.get(id))
    // A note can end in the trash if both had it in hand, and the trashing was stored last.
    .filter((note) => note?.location?.section === 'CANVAS')
    .map((note) => ({
      id: note?._id,
      x: note?.location?.position?.x,
      y: note?.location?.position?.y,
      text: getEditorJsonText(note?.content?.textContent),
    }));
  const shown = windows.map((window) => window.listNotes());
  const covered = windows.map((window) => window.listCovered(round.idsMovedByHand));
  const allText = noteIds.map((id) => getEditorJsonText(service.stores.elements.get(id)?.content?.textContent)).join();
  for (const window of windows) window.close();
  vi.clearAllTimers();
  return { stored, shown, covered, allText, sentences: round.sentences, log: log.join('\n') };
}

it('leaves two people with the same notes, none under another and no sentence lost, however their edits cross', {
  timeout: 30_000 + ROUNDS * 5000,
}, async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  vi.spyOn(console, 'error').mockReturnValue();
  let roll: Roll;
  const service = openSteppedService((sides) => roll(sides));
  vi.stubGlobal('fetch', service.fetch);
  onTestFinished(async () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    await service.close();
  });

  for (let seed = FIRST_SEED; seed < FIRST_SEED + ROUNDS; seed++) {
    roll = createDice(seed * 7919);
    const { stored, shown, covered, allText, sentences, log } = await playRound(service, roll);
    const message = `seed ${seed}\n${log}`;
    for (const notes of shown) expect.soft(notes, message).toEqual(stored);
    expect.soft(covered, message).toEqual([[], []]);
    for (const [words, fate] of sentences)
      expect
        .soft(allText.split(words).length - 1, `"${words}" is ${fate}, ${message}`)
        .toBe(fate === 'standing' ? 1 : 0);
  }
});

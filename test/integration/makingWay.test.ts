// Two windows and the service's rules in one process, by a clock of their own: what a browser needs an hour for takes
// minutes here. QUORVINE_DRILL_ROUNDS has it play more rounds, from QUORVINE_DRILL_SEED on.
import { beforeAll, expect, it, vi } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { Roll } from '#common/testing/dice.ts';
import type { DrawnWindow, openDrawnWindow } from '../support/drawnWindow.ts';
import { createFastTime, pause } from '../support/fastTime.ts';
import { playRounds } from '../support/playRounds.ts';
import type { SteppedService } from '../support/steppedService.ts';

/**
 * Both tests share this count, and their timeouts grow with it: 25 rounds allow 30,000 + 25 ×
 * 5,000 = 155,000 ms.
 */
const ROUNDS = Number(process.env.QUORVINE_DRILL_ROUNDS ?? 25);

const PEOPLE = ['ada', 'bea'];
const ROWS = [4, 10, 16, 22];
const COLUMNS = [4, 60];
const ENDINGS = [
  'calls the printer',
  'calls the plumber',
  'calls the plumber and the printer',
  'waters the oak, the ash, the elm and the lime, and then goes home by the long way round to see the river',
];

let openWindows: (typeof openDrawnWindow)[];

beforeAll(async () => {
  const load = async () => {
    // The import after this reset evaluates the window's modules anew, so that the two windows
    // share no module state. The loads run one after the other, each with a reset of its own.
    vi.resetModules();
    return (await import('../support/drawnWindow.ts')).openDrawnWindow;
  };
  openWindows = [await load(), await load()];
});

/**
 * Saves straight into the stores before any window opens. The order of noteIds follows ROWS, and
 * the log names a note by its index in that order.
 */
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

/**
 * Both people get the same object and write into its set and map, which playRound reads once they
 * have stopped.
 */
type Round = {
  roll: Roll;
  noteIds: string[];
  hasMoves: boolean;
  /** What a hand has put somewhere may lie on what another hand has put there. */
  idsMovedByHand: Set<string>;
  /** Each sentence, with whether it has been taken back since. */
  sentences: Map<string, 'standing' | 'taken back'>;
  say(text: string): void;
};

/** One of the two, who does one thing after another until it is told to stop. */
function createPerson(name: string, window: DrawnWindow, round: Round) {
  const { roll, noteIds, hasMoves, idsMovedByHand, sentences, say } = round;
  const own: string[] = [];
  const isShown = (id: string) => window.listNotes().some((note) => note.id === id);
  /** A redo follows only an undo of this person's words: any other could put a note into the trash again. */
  let canRedo = false;

  // Nothing is awaited between the two readings, so the difference comes from this one step and
  // not from the other person. The result tells whether own words came or went: undoing a mere
  // move gives false.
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
      // The name and the running number keep sentences with the same ending apart, and the full
      // stop keeps a short ending from being found inside a longer one.
      const words = `${name} ${sentences.size} ${ENDINGS[roll(ENDINGS.length)]}.`;
      const choice = roll(100);
      const isAtEnd = choice % 3 === 0;
      window.write(id, isAtEnd ? ` ${words}` : `${words} `, (text) => {
        // A sentence goes in where another begins, so it splits none. In "Row 4. ada 0 calls the
        // printer." the starts are 0 and 7, and a choice of 7 takes starts[7 % 2], which is 7. A
        // choice divisible by three appends instead.
        const starts = [0, ...[...text.matchAll(/(?<=\. )/g)].map(({ index }) => index)];
        return isAtEnd ? text.length : starts[choice % starts.length];
      });
      await pause(roll(500));
      // The other person may have trashed the note during the pause. Words that were not saved are
      // not recorded either, so the final count does not ask for them.
      if (isShown(id)) {
        window.save();
        own.push(words);
        sentences.set(words, 'standing');
      }
      window.leave(roll(3) === 0);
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
      // Tries again until the note is back, at most 30 times. It goes through replay because a
      // further undo may reach back to earlier sentences, whose fate must then be put right.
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
    const chosen = choices[roll(choices.length)];
    // In a round without moves these become writes, which raises the share of writing from 4 in 11
    // to 5 in 11.
    const deed = chosen === 'move' && !hasMoves ? 'write' : chosen;
    const id = noteIds[roll(noteIds.length)];
    if (!isShown(id)) return;
    say(`${name}: ${deed} ${noteIds.indexOf(id)}`);
    // The undo deed alone can return true. All others return nothing, so a redo also bars a second
    // redo straight after it.
    canRedo = (await deeds[deed](id)) === true;
  };
}

async function openBoard(service: SteppedService, boardId: string, people: string[]) {
  // Callbacks for the next frame wait here until the clock's step below runs them.
  const frames: (() => void)[] = [];
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => frames.push(callback));
  const log: string[] = [];
  const start = Date.now();
  const say = (text: string) => void log.push(`${Date.now() - start} ${text}`);
  const windows = people.map((userId, index) =>
    openWindows[index]({ userId, boardId, createClient: service.createClient }),
  );

  const { runUntil, runThrough } = createFastTime(() => {
    // The list is emptied before the callbacks run, so one that asks for another frame gets it in
    // the next step and does not prolong this one.
    for (const callback of frames.splice(0)) callback();
    for (const window of windows) window.draw();
  });
  await runThrough(Promise.all(windows.map((window) => window.open())));
  await runThrough(pause(100));

  return {
    windows,
    log,
    say,
    runThrough,
    // Having nothing unsent says only that a window has got rid of its own work. The five seconds
    // more give the other window time to take it in.
    async rest() {
      await runUntil(() => windows.every((window) => window.countUnsent() === 0));
      await runThrough(pause(5000));
    },
    close() {
      for (const window of windows) window.close();
    },
  };
}

async function playRound(service: SteppedService, roll: Roll) {
  const { boardId, noteIds } = addBoard(service);
  const { windows, log, say, runThrough, rest, close } = await openBoard(service, boardId, PEOPLE);
  const hasMoves = roll(4) === 0;
  const round: Round = { roll, noteIds, hasMoves, idsMovedByHand: new Set(), sentences: new Map(), say };
  const pace = 50 + roll(1000);
  let isOver = false;
  // The flag is read between deeds, so a deed that has begun is finished, with its save, before
  // the person stops.
  const work = windows.map(async (window, index) => {
    const act = createPerson(PEOPLE[index], window, round);
    while (!isOver) {
      await act();
      await pause(roll(pace));
    }
  });
  // Three outages set the length of the round: each takes from 1,500 to 6,498 ms, so people work
  // for about 4.5 to 19.5 seconds. Each cut is mended before the next, so that the rest afterwards
  // can send what is left.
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
  await rest();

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
  // Unlike stored, this takes in notes that ended in the trash, because a sentence in one of them
  // is not lost.
  const allText = noteIds.map((id) => getEditorJsonText(service.stores.elements.get(id)?.content?.textContent)).join();
  close();
  return { stored, shown, covered, allText, sentences: round.sentences, log: log.join('\n') };
}

type Place = { x: number; y: number };

/** One thing after another, by one person alone or by two in turn. */
async function playInTurn(service: SteppedService, roll: Roll, people: string[]) {
  const { boardId, noteIds } = addBoard(service);
  const { windows, log, say, runThrough, rest, close } = await openBoard(service, boardId, people);
  // The helpers and deeds below all read this variable, so it must be set to the window in
  // question before they are called.
  let [window] = windows;
  const faults: string[] = [];
  // Grows with each picture, so the log and the faults give the notes 0 to 3 and the pictures the
  // numbers from 4 on.
  const ids = [...noteIds];
  const pictureIds: string[] = [];
  /** Where a hand has put them, as long as nothing above has grown or shrunk. */
  const placed = new Map<string, Place>();
  /** How far they lie from the corner of the picture on which a hand has laid them. */
  const laid = new Map<string, Place & { pictureId: string }>();

  type Box = ReturnType<typeof window.listBoxes>[number];
  const getBoxes = () => new Map(window.listBoxes().map((box) => [box.id, box]));
  // Edges that merely touch do not count: a box from 4 to 20 and one from 20 to 36 are not in
  // line.
  const areInLine = (a: Box, b: Box) => a.left < b.right && a.right > b.left;
  const areOnEachOther = (a: Box, b: Box) => areInLine(a, b) && a.top < b.bottom && a.bottom > b.top;

  /** What is under it may move, with all that lies on that or is under it in turn. */
  function noteNewHeight(id: string) {
    // Must run before the height changes, as it judges by the boxes as they lie now.
    const boxes = [...getBoxes().values()];
    const changed = boxes.find((box) => box.id === id);
    const reached = new Set(changed ? [changed] : []);
    // A set's loop also visits what is added on the way, so this follows chains. From a box at 4
    // to 20 it reaches a lower one at 10 to 30, and through that a still lower one at 25 to 40,
    // which is not in line with the first.
    for (const box of reached)
      for (const other of boxes)
        if (areInLine(box, other) && (other.top >= box.top || areOnEachOther(box, other))) reached.add(other);
    for (const box of reached) if (box !== changed) placed.delete(box.id);
    // On one picture they make way for each other.
    for (const [labelId, { pictureId }] of laid) {
      const [label, picture] = [labelId, pictureId].map((each) => boxes.find((box) => box.id === each));
      // This also holds when the label itself changes, but not when the picture does: its labels
      // must then keep their distance from its corner.
      if (changed && label && picture && changed !== picture && areOnEachOther(changed, picture)) laid.delete(labelId);
    }
  }

  function noteHand(id: string) {
    placed.delete(id);
    laid.delete(id);
    // What lies on a moved picture need not follow it, but keeps its entry in placed and so must
    // stay where it is on the board.
    for (const [labelId, { pictureId }] of laid) if (pictureId === id) laid.delete(labelId);
  }

  function check(deed: string) {
    const boxes = getBoxes();
    for (const [id, { x, y }] of placed) {
      // A box that has vanished is a fault too, since undefined differs from x.
      const box = boxes.get(id);
      if (box?.left !== x || box.top !== y) faults.push(`${deed}: ${ids.indexOf(id)} left its place`);
    }
    for (const [id, { x, y, pictureId }] of laid) {
      const [label, picture] = [boxes.get(id), boxes.get(pictureId)];
      // With a label laid at 3, 5 on a picture whose corner is at 60, 12, it must lie at 63, 17,
      // and at 63, 25 once the picture is at 60, 20.
      if (!label || !picture || label.left - picture.left !== x || label.top - picture.top !== y)
        faults.push(`${deed}: ${ids.indexOf(id)} slid on ${ids.indexOf(pictureId)}`);
    }
  }

  const deeds = {
    async write(id: string) {
      if (pictureIds.includes(id)) return;
      noteNewHeight(id);
      window.write(id, ` ${'and so on '.repeat(1 + roll(12))}`, (text) => text.length);
      await pause(roll(500));
      window.save();
      window.leave(roll(3) === 0);
    },
    async react(id: string) {
      noteNewHeight(id);
      window.react(id);
    },
    async move(id: string) {
      noteHand(id);
      window.moveToClearPlace(id, COLUMNS[roll(COLUMNS.length)], roll(40));
      // What counts is where the box lies right after the move, not the column and row that were
      // asked for.
      const box = getBoxes().get(id);
      if (box) placed.set(id, { x: box.left, y: box.top });
    },
    async lay(id: string) {
      // Without pictures this rolls among one, finds undefined, and the deed ends below.
      const pictureId = pictureIds[roll(pictureIds.length || 1)];
      const picture = pictureId && getBoxes().get(pictureId);
      if (!picture || pictureIds.includes(id)) return;
      noteHand(id);
      // A picture 30 high gives y from 1 to 20. One of 10 or less gives 1, as the roll needs at
      // least one side.
      const place = { x: roll(8), y: 1 + roll(Math.max(1, picture.bottom - picture.top - 10)) };
      window.lay(id, picture.left + place.x, picture.top + place.y);
      laid.set(id, { ...place, pictureId });
      placed.set(id, { x: picture.left + place.x, y: picture.top + place.y });
    },
    async upload() {
      const id = window.addPicture(COLUMNS[roll(COLUMNS.length)], 200 + 40 * ids.length);
      ids.push(id);
      pictureIds.push(id);
      window.moveToClearPlace(id, COLUMNS[roll(COLUMNS.length)], roll(40));
      await pause(roll(1500));
      // Filling may change the height, so the expectations are loosened just before it, after the
      // pause.
      noteNewHeight(id);
      window.fillPicture(id);
      await pause(roll(1500));
      service.completePicture(id);
    },
    async undo() {
      // An undo may put back any earlier step, so no place is expected to hold after it.
      placed.clear();
      laid.clear();
      window.undo();
    },
  };
  const choices = ['write', 'write', 'react', 'move', 'lay', 'lay', 'lay', 'upload', 'undo'] as const;

  await rest();
  const first = window.listBoxes();
  for (let count = 0; count < 25; count++) {
    const turn = roll(windows.length);
    window = windows[turn];
    const deed = choices[roll(choices.length)];
    const id = ids[roll(ids.length)];
    if (!getBoxes().has(id)) continue;
    say(`${people[turn]}: ${deed} ${ids.indexOf(id)}`);
    await runThrough(deeds[deed](id));
    // Two do not cross each other here.
    await runThrough(pause((windows.length - 1) * 1500 + 100 + roll(1500)));
    // The loop sets the shared variable, so that check looks into each window in turn. The next
    // turn chooses its own again.
    for (window of windows) check(`${log.at(-1)}`);
  }
  await rest();
  for (window of windows) check('rest');
  // For one person alone, as with two the other's work would remain. The limit ends the loop
  // should undo never run out.
  for (let count = 0; count < 100 && windows.length === 1 && window.canUndo(); count++) {
    window.undo();
    await runThrough(pause(100 + roll(300)));
  }
  await rest();
  const last = window.listBoxes();
  close();
  return { faults, boxes: windows.length === 1 ? { first, last } : undefined, log: log.join('\n') };
}

it(
  'leaves two people with the same notes, none under another and no sentence lost, however their edits cross',
  {
    timeout: 30_000 + ROUNDS * 5000,
  },
  () =>
    playRounds(ROUNDS, async ({ service, roll, seed }) => {
      const { stored, shown, covered, allText, sentences, log } = await playRound(service, roll);
      const message = `seed ${seed}\n${log}`;
      for (const notes of shown) expect.soft(notes, message).toEqual(stored);
      expect.soft(covered, message).toEqual([[], []]);
      // Splitting at the words gives one part more than there are occurrences, so a doubled
      // sentence fails as well as a lost one.
      for (const [words, fate] of sentences)
        expect
          .soft(allText.split(words).length - 1, `"${words}" is ${fate}, ${message}`)
          .toBe(fate === 'standing' ? 1 : 0);
    }),
);

it(
  'leaves everything where a hand has put it, and undoes all that one person has done to the last box',
  {
    timeout: 30_000 + ROUNDS * 5000,
  },
  () =>
    playRounds(ROUNDS, async ({ service, roll, seed }) => {
      // A roll of 0 leaves both people, a roll of 1 leaves bea alone.
      const { faults, boxes, log } = await playInTurn(service, roll, PEOPLE.slice(roll(2)));
      const message = `seed ${seed}\n${log}`;
      expect.soft(faults, message).toEqual([]);
      // With two people boxes is undefined, so both sides are undefined and this holds of itself.
      expect.soft(boxes?.last, message).toEqual(boxes?.first);
    }),
);

// Two people, one of them with two windows, on several boards, and the service's rules in one process, by a clock of their
// own. QUORVINE_DRILL_ROUNDS has it play more rounds, from QUORVINE_DRILL_SEED on.
import { beforeAll, expect, it, vi } from 'vitest';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { Roll } from '#common/testing/dice.ts';
import { createFastTime, pause } from '../support/fastTime.ts';
import type { openPlainWindow, PlainWindow } from '../support/plainWindow.ts';
import { playRounds } from '../support/playRounds.ts';
import type { SteppedService } from '../support/steppedService.ts';
import { WORK_KINDS } from '../support/workKinds.ts';

const ROUNDS = Number(process.env.QUORVINE_DRILL_ROUNDS ?? 15);

const WINDOWS = [
  { name: 'ada', userId: 'ada' },
  { name: 'ada elsewhere', userId: 'ada' },
  { name: 'bea', userId: 'bea' },
];

let openWindows: (typeof openPlainWindow)[];

beforeAll(async () => {
  openWindows = [];
  for (const _window of WINDOWS) {
    vi.resetModules();
    openWindows.push((await import('../support/plainWindow.ts')).openPlainWindow);
  }
});

const NOTES: ElementType[] = ['CARD', 'DOCUMENT'];
const LISTABLE: ElementType[] = [...NOTES, 'TABLE', 'SKETCH', 'LINK', 'IMAGE', 'TASK_LIST'];
const REMOVABLE: ElementType[] = [...LISTABLE, 'LINE', 'COMMENT_THREAD', 'BOARD', 'COLUMN'];

type Fate = {
  author: string;
  /** Only an undo in the window in which it was entered takes a piece back, and only a redo there brings it again. */
  isTakenBack: boolean;
  isCopied: boolean;
  /** Somebody has put another piece in its place, or has deleted what it stood in. */
  isGivenUp: boolean;
  /** The element into which a piece was put that nobody is offered when it is refused. */
  hostId?: string;
};

/** The kinds of work that nobody is offered when they are refused. */
const UNOFFERED_KINDS = ['drawing', 'url', 'image', 'file', 'dueDate', 'assignments', 'reactions'];

type Round = {
  roll: Roll;
  boardIds: string[];
  /** What has become of each sentence, and of each other piece of work. */
  work: Map<string, Fate>;
  /** The pieces that have stood in one place. */
  places: Map<string, string[]>;
  isQuiet(): boolean;
  isSomebodyAway?: boolean;
  /** Whoever loses a right for a while, until their window has heard of it. */
  barredPerson?: string;
  say(text: string): void;
};

function createPerson(name: string, window: PlainWindow, round: Round) {
  const { roll, boardIds, work, places, say } = round;
  const pick = <Item>(items: readonly Item[]): Item | undefined => items[roll(items.length)];
  const spot = () => onCanvas(window.getBoardId(), roll(100), roll(100));
  const note = (piece: string) => {
    work.set(piece, { author: name, isTakenBack: false, isCopied: false, isGivenUp: false });
    return piece;
  };
  const compose = () => note(`${name} says ${work.size}.`);
  const noteCopy = (id: string) => {
    for (const [piece, fate] of work) if (window.getWorkOf(id).includes(piece)) fate.isCopied = true;
  };
  /** Of two pieces in one place, only the later stands, and nobody knows which that is while one is still on its way. */
  function takePlace(place: string, piece: string) {
    const earlier = places.get(place) ?? [];
    places.set(place, [...earlier, piece]);
    const rivals = earlier.flatMap((each) => work.get(each) ?? []).filter(({ isTakenBack }) => !isTakenBack);
    if (rivals.length === 0 && (earlier.length === 0 || round.isQuiet())) return;
    for (const fate of [...rivals, work.get(piece)]) if (fate) fate.isGivenUp = true;
  }

  const deeds = {
    visit: () => window.visit(pick(boardIds.filter((id) => !window.isInTrash(id))) ?? 'home'),
    write() {
      const id = pick(window.list(...NOTES));
      if (!id) return deeds.createNote();
      const sentence = compose();
      say(`  "${sentence}" into ${id}`);
      window.write(id, sentence);
    },
    createNote: () => void window.create('CARD', spot(), compose()),
    createBoard: () => void boardIds.push(window.create('BOARD', spot())),
    createColumn: () => window.create('COLUMN', spot()),
    createOther: () => {
      const type = pick(['TABLE', 'SKETCH', 'LINK', 'IMAGE', 'LINE', 'COMMENT_THREAD'] as const) ?? 'TABLE';
      window.create(type, spot(), undefined, type === 'IMAGE' ? { uploadId: `${work.size}` } : {});
    },
    createToDo: () => {
      const listId = pick(window.list('TASK_LIST')) ?? window.create('TASK_LIST', spot());
      window.create('TASK', inList(listId), roll(2) === 0 ? compose() : undefined);
    },
    enter: () => {
      const kind = pick(Object.keys(WORK_KINDS).filter((each) => window.list(...WORK_KINDS[each].types).length > 0));
      const { types = [], isGathered } = WORK_KINDS[kind ?? ''] ?? {};
      const id = pick(window.list(...types));
      if (!kind || !id || (UNOFFERED_KINDS.includes(kind) && !window.mayEdit(id))) return deeds.createOther();
      const piece = kind === 'dueDate' ? note(new Date(2e12 + 1000 * work.size).toISOString()) : compose();
      const slot = kind === 'tableContent' ? roll(6) : 0;
      if (!isGathered) takePlace(`${kind} ${slot} ${id}`, piece);
      const fate = work.get(piece);
      if (fate && UNOFFERED_KINDS.includes(kind)) {
        fate.hostId = id;
        fate.isGivenUp ||= round.barredPerson === name;
      }
      say(`  ${kind} "${piece}" into ${id}`);
      window.enter(kind, id, piece, slot);
    },
    intoColumn: () => {
      const [columnId, id] = [pick(window.list('COLUMN')), pick(window.list(...LISTABLE))];
      if (columnId && id) window.move(id, inList(columnId));
    },
    intoBoard: () => {
      const [boardId, id] = [pick(window.list('BOARD')), pick(window.list(...LISTABLE))];
      if (boardId && id) window.move(id, onCanvas(boardId, roll(100), roll(100)));
    },
    async carry() {
      const id = pick(window.list(...LISTABLE, 'BOARD', 'COLUMN'));
      if (!id) return;
      const isCopy = roll(3) === 0;
      // What was cut is copied if by then it cannot be moved any more.
      if (isCopy || window.list('BOARD', 'COLUMN').includes(id)) noteCopy(id);
      // Else the paste would bring what was taken before.
      if (!window.take(isCopy ? 'copy' : 'cut', [id])) return;
      await deeds.visit();
      window.paste(spot());
    },
    duplicate: () => {
      const id = pick(window.list('BOARD', 'COLUMN', 'COMMENT_THREAD'));
      if (!id) return;
      noteCopy(id);
      window.duplicate(id, spot());
    },
    convert: () => {
      const id = pick(window.list(...NOTES, 'COLUMN'));
      if (!id) return;
      // A document is titled by the first line of its text.
      noteCopy(id);
      window.convert(id);
    },
    trash: () => {
      const id = pick(window.list(...REMOVABLE));
      if (id) window.trash(id);
    },
    undo: () => window.undo(),
    redo: () => window.redo(),
  };
  const kinds = Object.keys(deeds) as (keyof typeof deeds)[];
  // Faults lie where few look: each person has a favourite deed in each round.
  const favourite = pick(kinds) ?? 'write';
  const choices = [
    ...kinds,
    ...Array.from({ length: 10 }, () => favourite),
    ...(['visit', 'write', 'createNote', 'createOther', 'enter', 'undo'] as const).flatMap((kind) => [
      kind,
      kind,
      kind,
    ]),
  ];

  return async () => {
    // Somebody has thrown away the ground under the window, which then shows nothing to work on.
    if (window.isInTrash(window.getBoardId())) await window.visit(boardIds[0] ?? '');
    const deed = choices[roll(choices.length)] ?? 'visit';
    say(`${name} on ${boardIds.indexOf(window.getBoardId())}: ${deed}`);
    await deeds[deed]();
  };
}

const countIn = (text: string, sentence: string) => text.split(sentence).length - 1;

async function playRound(service: SteppedService, roll: Roll) {
  const { ids, elements } = service.stores;
  const acl = { ada: 31, bea: 31 };
  const homeId = ids.nextElementId();
  elements.save({ _id: homeId, elementType: 'BOARD', content: { title: 'Home' }, meta: {}, acl });
  const addBoard = () => {
    const _id = ids.nextElementId();
    elements.save({ _id, elementType: 'BOARD', location: onCanvas(homeId), content: {}, meta: {}, acl });
    return _id;
  };
  const boardIds = [homeId, addBoard(), addBoard(), addBoard()];

  const log: string[] = [];
  const start = Date.now();
  const say = (text: string) => void log.push(`${Date.now() - start} ${text}`);
  const round: Round = {
    roll,
    boardIds,
    work: new Map(),
    places: new Map(),
    isQuiet: () => windows.every((window) => window.countUnsent() === 0),
    say,
  };
  // Whoever follows a loss to its cause begins where the piece has left its element.
  const contents = new Map<string, string>();
  service.stores.elements.onSave(({ _id, content }) => {
    const [before, after] = [contents.get(_id) ?? '', JSON.stringify(content) ?? ''];
    for (const piece of round.work.keys())
      if (before.includes(piece) && !after.includes(piece)) say(`  "${piece}" has left ${_id}`);
    contents.set(_id, after);
  });
  const windows: PlainWindow[] = WINDOWS.map(({ name, userId }, index) =>
    openWindows[index]({
      userId,
      clientId: `${index}${homeId.slice(-5)}`,
      createClient: service.createClient,
      onReplay(before, after) {
        const placed = new Set([...round.places.values()].flat());
        for (const [piece, fate] of round.work) {
          // Somebody's copy may keep the piece for a while.
          const change = fate.author === name ? countIn(after, piece) - countIn(before, piece) : 0;
          if (change < 0) fate.isTakenBack = true;
          // Where only one piece stands, another may have come first. And a title may be a copy of the text.
          else if (change > 0 && !placed.has(piece) && !fate.isCopied) fate.isTakenBack = false;
        }
      },
      onDelete(deleted) {
        for (const [piece, fate] of round.work) fate.isGivenUp ||= deleted.includes(piece);
      },
    }),
  );

  const { runUntil, runThrough } = createFastTime();
  async function runUntilSent(window: PlainWindow) {
    for (let tries = 0; tries < 1200 && window.countUnsent() > 0; tries++) await pause(500);
  }
  for (const window of windows) window.start();
  await runThrough(Promise.all(windows.map((window) => window.visit(homeId))));

  const pace = 200 + roll(1000);
  let isOver = false;
  const work = windows.map(async (window, index) => {
    const act = createPerson(WINDOWS[index].name, window, round);
    while (!isOver) {
      await act();
      await pause(roll(round.isSomebodyAway ? 5 * pace : pace));
    }
  });
  /** Bea goes on without a line for minutes, page after page, and may meanwhile lose the right to write for a while. */
  async function beAway() {
    const grant = (bits: number) => {
      for (const _id of boardIds.slice(0, 4)) {
        const board = elements.get(_id);
        if (board) elements.save({ ...board, acl: { ...acl, bea: bits } });
      }
      say(`bea has the rights ${bits}`);
    };
    const window = windows[2];
    round.isSomebodyAway = true;
    service.cut('bea');
    say('bea is away');
    const isBarred = roll(2) === 0;
    if (isBarred) round.barredPerson = 'bea';
    for (let start = 0; start < 3; start++) {
      await pause(10_000 + roll(20_000));
      if (isBarred && start === 1) grant(1);
      window.restart();
      say('bea starts anew');
    }
    const isBack = roll(2) === 0;
    if (isBarred && isBack) grant(31);
    service.mend('bea');
    say('bea is back');
    await runUntilSent(window);
    if (isBarred && !isBack) grant(31);
    // What was refused stays in her window until she has been elsewhere, and so does all that is put into it.
    for (const boardId of boardIds.slice(0, 4).reverse()) await window.visit(boardId);
    round.barredPerson = undefined;
    round.isSomebodyAway = false;
  }
  async function disturb() {
    if (roll(3) === 0) await beAway();
    for (let outage = 0; outage < 3; outage++) {
      const userId = ['ada', 'bea'][roll(2)];
      await pause(2000 + roll(4000));
      service.cut(userId);
      say(`${userId} is cut off`);
      await pause(1000 + roll(5000));
      service.mend(userId);
    }
    isOver = true;
  }
  await runThrough(Promise.all([disturb(), ...work]));
  await runUntil(() => windows.every((window) => window.countUnsent() === 0));
  await runThrough(pause(5000));

  const stored = service.stores.db.all<{ content: string; isInCopy: number }>(
    `WITH RECURSIVE reached (id) AS (
       SELECT ? UNION SELECT elements.id FROM reached JOIN elements ON parent_id = reached.id AND state != 'DELETED')
     SELECT record ->> '$.content' AS content, record ->> '$.meta.copyMark' IS NOT NULL AS isInCopy
     FROM elements WHERE id IN reached
     UNION ALL SELECT record, record ->> '$.copyMark' IS NOT NULL
     FROM comments WHERE deleted = 0 AND thread_id IN reached`,
    homeId,
  );
  // Such an element was made on a board that somebody else had taken back.
  for (const fate of round.work.values()) if (fate.hostId && !elements.get(fate.hostId)) fate.isGivenUp = true;
  const lostTexts = windows.map((window) => window.getLostText()).join('\n');
  for (const window of windows) window.close();
  return { stored, lostTexts, ...round, log: log.join('\n') };
}

it(
  'loses nothing that was not taken back, whatever two people do on boards that they hardly know',
  {
    timeout: 30_000 + ROUNDS * 20_000,
  },
  () =>
    playRounds(ROUNDS, async ({ service, roll, seed }) => {
      const { stored, lostTexts, work, log } = await playRound(service, roll);
      const join = (records: typeof stored) => records.map(({ content }) => content).join('\n');
      // A copied board holds whatever stands there when the service makes the copy.
      const [all, originals] = [join(stored), join(stored.filter(({ isInCopy }) => !isInCopy))];
      for (const [piece, { isTakenBack, isCopied, isGivenUp }] of work) {
        const message = `"${piece}", seed ${seed}\n${log}`;
        if (!isTakenBack && !isGivenUp && !lostTexts.includes(piece)) expect.soft(all, message).toContain(piece);
        if (!isCopied) expect.soft(countIn(originals, piece), message).toBeLessThan(2);
      }
    }),
);

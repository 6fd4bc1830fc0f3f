/*
 * Times six kinds of request on a nearly empty service and on one with about 300,000 elements, and
 * answers the ratios, so that a cost which grows with everything stored shows up. Each call of
 * `measureRequests` signs up an account of its own, sends its requests one after another and
 * returns a function that reads the mean of a kind by name. The small service is closed before the
 * large one starts. One more figure, in ms, is for moving a board that holds a hundred full
 * boards.
 */
import { range, sum } from 'es-toolkit';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { ELEMENTS_ROUTE } from '#common/api/elementsApi.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { addSampleNotes } from '../../lib/sampleNotes.ts';
import { defineBench } from '../bench.ts';

const BOARDS = 200;
const NOTES_ON_EACH = 1000;
/** What lies on one board is limited, but not how many lie on it. */
const BOARDS_ON_LARGE = 100;
/**
 * Also the number of notes on the board that is edited. Each turn takes the note at its own index,
 * so this must stay above TURNS.
 */
const TRASHED = 300;
const TURNS = 5;

const onCanvas = (parentId: string, x = 0) => ({ parentId, section: 'CANVAS', position: { x, y: 0, score: 0 } });

/** Answers how long it takes until the service has answered, in ms, for each kind of request. */
async function measureRequests({ stores, seed, signUp, request, origin }: TestService, boardsInside = 0) {
  const ann = await signUp();
  const [boardId, otherId] = range(2).map(() => seed.add('BOARD', ann.homeId));
  const notes = addSampleNotes(stores, { boardId, userId: ann.userId, count: TRASHED }).map(({ id }) => id);
  // With 100 boards inside, the board that is moved carries 101 × 1,000 notes; with none, just its
  // own 1,000.
  for (const id of [otherId, ...range(boardsInside).map(() => seed.add('BOARD', otherId))])
    addSampleNotes(stores, { boardId: id, userId: ann.userId, count: NOTES_ON_EACH });
  const window = await connectSocket(origin, ann, [boardId, ann.homeId]);
  let step = 1;

  async function time(run: () => Promise<{ status?: number }>) {
    const start = performance.now();
    const { status } = await run();
    // Without this, a request that was quickly refused would count as a fast one.
    if (status !== 200) throw new Error(`The request was answered with ${status}.`);
    return performance.now() - start;
  }
  const send = (action: object) => time(() => window.send({ ...action, step, user: { clientId: 'bench' } }));
  const move = (ids: string[], location: object) => ({
    type: ELEMENT_MOVE_MULTI,
    moves: ids.map((id) => ({ id, location })),
  });
  // Works out no inverse: the caller names the place to go back to, and leaves `step` as it was
  // for the move that is taken back.
  const undo = (action: object) => ({ type: BATCH_ACTION_TYPE, sync: true, isReplay: true, payload: [action] });

  const turn = async (index: number) => {
    step += 1;
    const word = await send({
      type: ELEMENT_UPDATE,
      updates: [{ id: notes[index], changes: { textContent: toText(`Word ${index}`) } }],
    });
    const note = await send(move([notes[index]], onCanvas(boardId, index)));
    const board = await send(move([otherId], onCanvas(boardId, index)));
    const boardBack = await send(undo(move([otherId], onCanvas(ann.homeId))));
    step += 1;
    const boardTrash = await send(move([otherId], buildTrashLocation({ currentBoardId: ann.homeId, addedDate: 1 })));
    const boardReturn = await send(undo(move([otherId], onCanvas(ann.homeId))));
    step += 1;
    // All 300 notes go in one action and are back before the board is opened, so `open` loads a
    // full board and the next turn starts from one.
    const trash = await send(move(notes, buildTrashLocation({ currentBoardId: boardId, addedDate: 1 })));
    const undoing = await send(undo(move(notes, onCanvas(boardId))));
    const opening = await time(() =>
      request(`${ELEMENTS_ROUTE}?ids=${boardId}&loadAncestors=true`, { token: ann.token }),
    );
    return {
      word,
      note,
      board: Math.max(board, boardBack, boardTrash, boardReturn),
      trash,
      undo: undoing,
      open: opening,
    };
  };
  // A turn to warm up, on the note at index 0. Its figures are dropped, and turns 1 to 5 make the
  // mean.
  await turn(0);
  const turns: Awaited<ReturnType<typeof turn>>[] = [];
  for (const index of range(1, TURNS + 1)) turns.push(await turn(index));
  window.socket.close();
  return (name: keyof (typeof turns)[number]) => sum(turns.map((each) => each[name])) / TURNS;
}

const times = (label: string) => ({ label: `300,000 elements on the service: ${label}`, unit: '×' as const, line: 2 });

export default defineBench({
  rows: {
    word: times('a word'),
    note: times('a move of a note'),
    board: times('a move of a board'),
    trash: times('300 notes into the trash'),
    undo: times('its undo'),
    open: times('opening a board'),
    large: { label: 'a board with 100,000 notes, moved, thrown away or brought back', unit: 'ms', line: 500 },
  },
  runs: 1,
  async measure() {
    const empty = await startTestService();
    // What runs for the first time is slow on any service.
    await measureRequests(empty);
    const getOnEmpty = await measureRequests(empty);
    await empty.close();

    const full = await startTestService();
    const { homeId, userId } = await full.signUp();
    for (const _ of range(BOARDS))
      addSampleNotes(full.stores, { boardId: full.seed.add('BOARD', homeId), userId, count: NOTES_ON_EACH });
    // Must come before `getOnFull`: the 101,300 notes it adds join the 200,000 above, which makes
    // the 300,000 that the labels speak of.
    const getOnLarge = await measureRequests(full, BOARDS_ON_LARGE);
    const getOnFull = await measureRequests(full);
    await full.close();

    // For example, 6 ms on the full service against 4 ms on the empty one gives 1.5, within the
    // line of 2.
    const compare = (name: Parameters<typeof getOnFull>[0]) => getOnFull(name) / getOnEmpty(name);
    return {
      word: compare('word'),
      note: compare('note'),
      board: compare('board'),
      trash: compare('trash'),
      undo: compare('undo'),
      open: compare('open'),
      large: getOnLarge('board'),
    };
  },
});

import { isEqual } from 'es-toolkit';
import { UnsecuredJWT } from 'jose';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createBatchAction, createBatchActionMetadata } from '#common/actions/batchActions.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { commentsAdd } from '#common/comments/commentActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementCreateAction, ElementUpdate } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTextContent, getTitle, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { describeTableEdit, getCellNames } from '#common/table/tableExcerpt.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { getClientId, isElementId } from '#common/uid/idValidator.ts';
import { refreshUser } from '#common/users/userActions.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { DAY, HOUR } from '#common/utils/timeUtil.ts';
import { getActiveErrorNoticeId, getErrorNoticeData } from '../../components/error/errorNoticeSelector.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { createElements } from '../../element/actions/elementCreateActions.ts';
import { getNewElementId } from '../../element/actions/elementIdActions.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import { fetchElements } from '../../element/elementService.ts';
import { selectElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { createMemoryShelf } from '../../offline/unsaved/testing/memoryShelf.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { setPermissionToken } from '../permissions/permissionsActions.ts';
import { fetchedAsyncResource, fetchingAsyncResource } from '../services/http/asyncResource/asyncResourceActions.ts';
import { UndoNotice } from '../undoRedo/undoRedoConstants.ts';
import { selectUndoNotice } from '../undoRedo/undoRedoSelector.ts';
import { getEditedElementIds } from './editedElementIds.ts';
import { channelsUpdated, saveCheckAsked, saveCheckPassed } from './socketActions.ts';
import {
  selectIsSocketSilent,
  selectSocketConnection,
  selectSocketConnectionStatus,
} from './socketConnectionSelector.ts';
import { createSocketHarness } from './testing/socketHarness.ts';

vi.mock('../../element/board/boardService.ts', () => ({ fetchBoard: vi.fn() }));
vi.mock('../../element/elementService.ts', () => ({ fetchElements: vi.fn() }));

const createTable = (value: string) => ({ data: [[{ value }]], colWidthsGU: [10] });
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

function start(shelf?: Parameters<typeof createSocketHarness>[0], userId = 'ann') {
  const harness = createSocketHarness(shelf);
  const { store, lines, sent, dispatched } = harness;
  store.dispatch(
    loadTestElements(
      { id: 'board', elementType: ElementType.BOARD_TYPE, acl: { ann: 31, bob: 1, cy: 3, eli: 15 } },
      { id: 'note', location: onCanvas('board'), meta: { versionId: 's-2' } },
    ),
  );
  store.dispatch(currentBoardIdSet({ boardId: 'board' }));
  harness.signIn(userId);

  return {
    ...harness,
    send: (...types: string[]) => types.map((type) => store.dispatch({ type, sync: true })),
    edit: () => store.dispatch(updateElement({ id: 'note', changes: { title: 'Mine' } })),
    async connect() {
      lines.at(-1)?.onConnect();
      await wait();
    },
    cut: (reason = 'transport close') => lines.at(-1)?.onDisconnect(reason),
    answer(acknowledgement: SocketAcknowledgement = { status: 200 }) {
      sent.at(-1)?.answer?.(acknowledgement);
      return wait();
    },
    sentTypes: () => sent.map(({ payload }) => payload.type),
    status: () => selectSocketConnectionStatus(store.getState()),
    notices: () => dispatched.flatMap((action) => ('modalId' in action ? [action.modalId] : [])),
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(fetchBoard).mockReset().mockReturnValue(vi.fn());
});
afterEach(() => void vi.useRealTimers());

describe('sending', () => {
  it('joins the channels, flushes one entry at a time, and then counts as connected, whatever is written meanwhile', async () => {
    const client = start();
    client.store.dispatch(channelsUpdated({ joined: ['old', 'board'], left: [] }));
    client.store.dispatch(channelsUpdated({ joined: [], left: ['old'] }));
    client.send('A', 'B');
    await client.connect();

    expect(client.channelUpdates).toEqual([{ joined: ['board'], left: [] }]);
    expect(client.sent).toMatchObject([{ payload: { type: 'A', replay: true, bufferFlush: true } }]);
    client.send('C', 'D');
    await client.answer();
    expect(client.status()).toBe('DISCONNECTED');
    await client.answer();
    expect(client.status()).toBe('CONNECTED');

    expect(client.sentTypes()).toEqual(['A', 'B', 'C']);
    expect(client.sent[2]?.payload.replay).toBeUndefined();
  });

  it('keeps the id of an emission through a resend, and gives an equal action a new one', async () => {
    const client = start();
    await client.connect();
    client.send('A', 'A');
    await client.answer({ status: 503 });
    client.cut();
    await client.connect();
    await wait(1000);
    await client.answer();

    const [first, resent, second, ...more] = client.sent.map(({ payload }) => payload.emissionId);
    expect([resent === first, second === first, more]).toEqual([true, false, []]);
  });

  it.each([
    [403, 1],
    [503, 6],
  ])('gives up on status %i after %i tries, says so and goes on', async (status, tries) => {
    const client = start();
    await client.connect();
    client.send('A', 'B');
    for (let attempt = 1; attempt <= tries; attempt++) {
      await client.answer({ status });
      await wait(100 * attempt ** 2);
    }

    expect(client.sentTypes()).toEqual([...Array(tries).fill('A'), 'B']);
    expect(client.notices()).toEqual(['ACTION_FAILURE']);
  });

  it('says nothing of a refused selection', async () => {
    const client = start();
    await client.connect();
    client.store.dispatch(selectElements({ ids: ['note'] }));
    await client.answer({ status: 403 });
    expect([client.sentTypes(), client.notices()]).toEqual([['ELEMENTS_SELECTED'], []]);
  });

  it('keeps edits for which the service has no room, and says so once, until all are stored', async () => {
    const client = start();
    client.send('A', 'B');
    await client.connect();
    const state = client.store.getState;
    const look = () => [selectSocketConnection(state()).get('isStorageFull'), getActiveErrorNoticeId(state())];
    for (let attempt = 1; attempt <= 9; attempt++) {
      await client.answer({ status: 507 });
      await wait(10_000);
    }
    await client.answer();
    expect([client.status(), ...look()]).toEqual(['CONNECTED', true, 'INSUFFICIENT_STORAGE']);
    await client.answer();
    expect(look()).toEqual([false, undefined]);

    expect(client.sentTypes()).toEqual([...Array(10).fill('A'), 'B']);
    expect(client.notices()).toEqual(['INSUFFICIENT_STORAGE']);
  });

  it.each([
    [-3.4 * DAY, '3 days'],
    [30 * HOUR, '30 hours'],
  ])(
    'keeps edits that the service takes for future ones, and says by how much the clocks differ: %i ms',
    async (gap, words) => {
      const client = start();
      await client.connect();
      client.send('A', 'B');
      const noticeId = () => getActiveErrorNoticeId(client.store.getState());
      for (let attempt = 1; attempt <= 9; attempt++) {
        await client.answer({ status: 507, error: true, code: 'CLOCKS_APART', time: Date.now() + gap });
        await wait(10_000);
      }
      expect(noticeId()).toBe('CLOCKS_APART');
      expect(getErrorNoticeData(client.store.getState())?.error?.message).toContain(words);
      await client.answer();
      await client.answer();

      expect(client.sentTypes()).toEqual([...Array(10).fill('A'), 'B']);
      expect([noticeId(), client.notices()]).toEqual([undefined, ['CLOCKS_APART']]);
    },
  );

  it('gives what was made while the own clock was ahead the ids of earlier days, once that is set right', async () => {
    const client = start();
    vi.setSystemTime(Date.now() + 40 * DAY);
    const columnId = createElementId('000001', 1);
    const create = (id: string, elementType: ElementType, location: ElementLocation) =>
      client.store.dispatch({
        type: 'ELEMENT_CREATE',
        id,
        elementType,
        location,
        content: { textContent: toText('Words') },
        sync: true,
      });
    create(columnId, 'COLUMN', onCanvas('board'));
    create(createElementId('000001', 2), 'CARD', inList(columnId));
    vi.setSystemTime(Date.now() - 40 * DAY);
    await client.connect();
    for (let attempt = 1; attempt <= 6; attempt++) {
      await client.answer({ status: 507, error: true, code: 'CLOCKS_APART', time: Date.now() });
      await wait(3000);
    }
    await client.answer();

    const made = client.sent.slice(-2).map(({ payload }) => payload as unknown as ElementCreateAction);
    expect(made.map(({ id }) => isElementId(id))).toEqual([true, true]);
    expect(made[1].location.parentId).toBe(made[0].id);
    expect(client.notices()).toEqual([]);
  });

  it('sends what was made under a client id that is somebody else’s by now under another one', async () => {
    const client = start();
    await client.connect();
    const make = () => {
      const id = client.store.dispatch(getNewElementId());
      const location = onCanvas('board');
      client.store.dispatch({ type: 'ELEMENT_CREATE', id, elementType: 'CARD', location, content: {}, sync: true });
      return id;
    };
    const write = (id: string, text: string) =>
      client.store.dispatch(updateElement({ id, changes: { textContent: toText(text) } }));
    const [storedId, id] = [createElementId('abcdef', 60), make()];
    write(storedId, 'Tea');
    write(id, 'Milk');
    await client.answer({ status: 403, error: true, code: 'FOREIGN_ID' });
    write(id, 'Milk and eggs');
    for (let answers = 0; answers < 4; answers++) await client.answer();
    make();

    const [refused, created, ...edits] = client.sent.map(({ payload }) => payload as unknown as ElementCreateAction);
    const clientId = getClientId(created.id);
    expect([getClientId(refused.id), clientId]).toEqual(['abcdef', expect.not.stringMatching('abcdef')]);
    const written = edits.flatMap((edit) => ('updates' in edit ? (edit.updates as { id: string }[]) : []));
    expect(written.map((update) => update.id)).toEqual([storedId, created.id, created.id]);
    expect(getClientId(edits.at(-1)?.id ?? '')).toBe(clientId);
    expect(client.notices()).toEqual([]);
  });

  it('says why a comment is still there that is not its commenter’s alone', async () => {
    const client = start();
    const thread = { id: 'thread', elementType: ElementType.COMMENT_THREAD_TYPE, location: onCanvas('board') };
    client.store.dispatch(loadTestElements(thread));
    client.store.dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: 'thread' }));
    await client.connect();
    await client.answer({ status: 200, leftOutIds: ['thread'] });
    expect(selectUndoNotice(client.store.getState())).toBe(UndoNotice.SHARED);
  });

  it.each([
    ['who edits it by its link alone', 'dee', UndoNotice.KEPT_HERE],
    ['one of its editors, who may not edit something in it', 'eli', UndoNotice.SHARED],
    ['its owner, whom somebody has overtaken', 'ann', UndoNotice.OVERTAKEN],
  ])('says why a board has not gone with %s', async (_name, userId, notice) => {
    const client = start(undefined, userId);
    const link = { aclId: `p_${'a'.repeat(14)}`, permissionId: 'link', boardId: 'board' };
    const fields = { elementType: ElementType.BOARD_TYPE, location: onCanvas('board'), acl: { [link.aclId]: 15 } };
    client.store.dispatch(setPermissionToken({ token: new UnsecuredJWT(link).encode() }));
    client.store.dispatch(loadTestElements({ id: 'plan', ...fields }, { id: 'group', ...fields }));
    client.store.dispatch(moveElements({ moves: [{ id: 'plan', location: onCanvas('group') }] }));
    await client.connect();
    await client.answer({ status: 200, leftOutIds: ['plan'] });
    expect(selectUndoNotice(client.store.getState())).toBe(notice);
  });

  it.each([
    ['buried with its note', { status: 200, buriedIds: ['note'] }],
    ['refused', { status: 403, error: true }],
  ])('hands a text back that was %s, as it was last', async (_name, acknowledgement) => {
    const client = start();
    const write = (text: string) =>
      client.store.dispatch(updateElement({ id: 'note', changes: { textContent: toText(text) } }));
    write('Milk, and t');
    write('Milk and tea');
    await client.connect();
    await client.answer(acknowledgement);
    expect(client.notices()).toEqual([]);
    // The rest may take long, and the page end before.
    const listKept = () => client.dispatched.flatMap((action) => ('lostTexts' in action ? [action.lostTexts] : []));
    expect(listKept()).toEqual([[toText('Milk, and t')]]);
    await client.answer(acknowledgement);

    expect(listKept().at(-1)).toEqual([]);
    expect(client.notices()).toEqual(['LOST_TEXT']);
    expect(getErrorNoticeData(client.store.getState())).toEqual({ lostTexts: [toText('Milk and tea')] });
  });

  it('leaves it to the device to tell of refused words when their author has signed out meanwhile', async () => {
    const client = start();
    client.store.dispatch(updateElement({ id: 'note', changes: { textContent: toText('Milk') } }));
    client.send('B');
    await client.connect();
    await client.answer({ status: 403, error: true });
    client.store.dispatch({ type: LOGOUT, force: true });

    client.signIn('ann');
    await client.connect();
    await client.answer();
    expect([client.sentTypes(), client.notices()]).toEqual([['ELEMENT_UPDATE', 'B', 'B'], []]);
  });

  it('says that the board is full, and with a lost text too', async () => {
    const client = start();
    await client.connect();
    const full = { status: 413, code: 'BOARD_FULL', error: true };
    // The second hangs on the first.
    for (const color of ['red', 'blue']) client.store.dispatch(updateElement({ id: 'note', changes: { color } }));
    await client.answer(full);
    await client.answer({ status: 503, error: true });
    client.store.dispatch(updateElement({ id: 'note', changes: { textContent: toText('Milk') } }));
    await client.answer(full);
    expect(client.notices()).toEqual(['BOARD_FULL', 'BOARD_FULL', 'LOST_TEXT']);
    const data = { lostTexts: [toText('Milk')], isBoardFull: true };
    expect(getErrorNoticeData(client.store.getState())).toEqual(data);
  });

  it('gives up at once what hangs on a refused creation, but tries again what may only have overtaken one', async () => {
    const client = start();
    const create = (id: string, parentId: string) =>
      client.store.dispatch({
        type: ELEMENT_CREATE,
        id,
        elementType: 'COLUMN',
        location: onCanvas(parentId),
        content: { textContent: toText(id) },
        sync: true,
      } as ElementCreateAction);
    create('refused', 'board');
    client.store.dispatch(updateElement({ id: 'refused', changes: { title: 'Barn' } }));
    create('inside', 'refused');
    client.edit();
    await client.connect();
    for (const status of [403, 503, 503, 503]) await client.answer({ status, error: true });
    await wait(1000);

    const sentIds = client.sent.flatMap(({ payload }) => getEditedElementIds(payload));
    expect(sentIds).toEqual(['refused', 'refused', 'inside', 'note', 'note']);
  });

  it('hands a refused text back in one of the tabs that have sent it', async () => {
    const shelf = createMemoryShelf();
    const tabs = [start(shelf), start(shelf)];
    tabs[0].store.dispatch(updateElement({ id: 'note', changes: { textContent: toText('Milk') } }));
    await wait(1000);
    for (const tab of tabs) await tab.connect();
    for (const tab of tabs) await tab.answer({ status: 403, error: true });

    expect(tabs.map((tab) => tab.sentTypes())).toEqual([['ELEMENT_UPDATE'], ['ELEMENT_UPDATE']]);
    expect(tabs.map((tab) => tab.notices())).toEqual([['LOST_TEXT'], []]);
  });

  it('hands back a refused text whose words the next one lacks, since somebody else has written in between', async () => {
    const client = start();
    for (const text of ['Milk', 'Tea', 'Tea and bread'])
      client.store.dispatch(updateElement({ id: 'note', changes: { textContent: toText(text) } }));
    await client.connect();
    for (const status of [403, 403, 200]) await client.answer({ status });
    expect(getErrorNoticeData(client.store.getState())?.lostTexts).toEqual([toText('Milk')]);
  });

  it('hands back every text that was refused: of each field, cell and comment', async () => {
    const client = start();
    const words = ['title', 'label', 'note', 'cell', 'other cell', 'comment', 'other comment'];
    const [title, lineLabel, note, cell, otherCell, ...comments] = words;
    const table = { data: [[{ value: '' }, { value: '' }]], colWidthsGU: [10, 10] };
    const type = (...values: string[]) =>
      describeTableEdit(table, { ...table, data: [values.map((value) => ({ value }))] });
    client.store.dispatch(updateElement({ id: 'note', changes: { title, lineLabel, textContent: toText(note) } }));
    client.store.dispatch(updateElement({ id: 'note', changes: {}, ...type(cell, '') }));
    client.store.dispatch(updateElement({ id: 'note', changes: {}, ...type('', otherCell) }));
    for (const text of comments)
      client.store.dispatch(
        commentsAdd({ _id: text, threadId: 'note', text: toText(text), userId: 'ann', createdAt: 1 }),
      );
    await client.connect();
    for (let edit = 1; edit <= 5; edit++) await client.answer({ status: 403, error: true });

    const lost = getErrorNoticeData(client.store.getState())?.lostTexts ?? [];
    expect(lost.map((text) => getEditorJsonText(text)).sort()).toEqual(words.sort());
  });

  it.each<[string, string[]]>([
    ['late', []],
    ['late\nsaved', ['note']],
  ])('hands back of a table only what others had filled first, unless it is gone: %j', async (lost, buriedIds) => {
    const client = start();
    const table = { data: [[{ value: '' }, { value: '' }]], colWidthsGU: [10, 10] };
    const edit = describeTableEdit(table, { ...table, data: [[{ value: 'late' }, { value: 'saved' }]] });
    client.store.dispatch(updateElement({ id: 'note', changes: {}, ...edit }));
    await client.connect();
    const note = getCellNames(edit.tableEdit).slice(0, 1);
    await client.answer({ status: 200, leftOutIds: ['note'], lateCells: { note }, buriedIds });
    expect(getErrorNoticeData(client.store.getState())?.lostTexts).toEqual([toText(lost)]);
  });

  it('tries again after another failure that follows on a full disk', async () => {
    const client = start();
    await client.connect();
    client.send('A');
    for (const status of [...Array(12).fill(507), 500, 200]) {
      await client.answer({ status });
      await wait(10_000);
    }
    expect(client.sentTypes()).toEqual(Array(14).fill('A'));
    expect(client.notices()).toEqual(['INSUFFICIENT_STORAGE']);
  });

  it('connects anew when no retry is answered, and keeps the entry', async () => {
    const client = start();
    await client.connect();
    client.send('A', 'B');
    await wait(6 * 30_000 + 5500);
    expect(client.lines.map(({ isClosed }) => isClosed)).toEqual([true, false]);

    await client.connect();
    expect(client.sentTypes()).toEqual(Array(7).fill('A'));
    expect(client.notices()).toEqual([]);
  });

  it('sends an edit before the one that a subscriber makes of it', async () => {
    const client = start();
    await client.connect();
    const unsubscribe = client.store.subscribe(() => {
      unsubscribe();
      client.send('EFFECT');
    });
    client.send('CAUSE');
    await client.answer();

    expect(client.sentTypes()).toEqual(['CAUSE', 'EFFECT']);
  });

  it('sends of a batch only what is meant for the service', async () => {
    const client = start();
    await client.connect();
    const update = { ...updateElement({ id: 'note', changes: {}, transactionId: 4 }), isUndo: true };
    client.store.dispatch(createBatchAction({ actions: [{ type: 'LOCAL' }, update], transactionId: 4 }));

    const batch = client.sent[0]?.payload;
    expect(batch).toMatchObject({ channels: ['board'], payload: [{ type: 'ELEMENT_UPDATE', user: { _id: 'ann' } }] });
    expect(JSON.stringify(batch)).not.toMatch(/transactionId|isUndo/);
  });

  it('does not send a batch whole when it is to be split', async () => {
    const client = start();
    await client.connect();
    const actions = [createBatchActionMetadata(['ELEMENT_UPDATE']), updateElement({ id: 'note', changes: {} })];
    client.store.dispatch(createBatchAction({ actions, sync: true }));
    expect(client.sent).toEqual([]);
  });

  it('tells a reader that an edit cannot be sent, but not that a selection cannot', async () => {
    const client = start(undefined, 'bob');
    await client.connect();
    client.store.dispatch(selectElements({ ids: ['note'] }));
    client.store.dispatch(updateElement({ id: 'note', changes: { width: 20 } }));

    expect([client.sentTypes(), client.notices()]).toEqual([[], ['NO_CHANNELS']]);
  });

  it.each([
    ['a note', { changes: { textContent: toText('Last words') } }],
    ['a title', { changes: { title: 'Last words' } }],
    ['a cell', { changes: {}, ...describeTableEdit(createTable('First'), createTable('Last words')) }],
  ])(
    'sends the text of %s even so, and hands it back when the right to it has ended meanwhile',
    async (_name, edit) => {
      const client = start(undefined, 'bob');
      await client.connect();
      client.store.dispatch(updateElement({ id: 'note', ...edit }));
      await client.answer({ status: 403, error: true });

      expect([client.sentTypes(), client.notices()]).toEqual([['ELEMENT_UPDATE'], ['LOST_TEXT']]);
      expect(getErrorNoticeData(client.store.getState())).toEqual({ lostTexts: [toText('Last words')] });
    },
  );

  it.each(['SKETCH', 'COLUMN'] as const)('sends a new %s even so, on which later work hangs', async (elementType) => {
    const client = start(undefined, 'bob');
    await client.connect();
    const element = { id: 'new', elementType, location: onCanvas('board'), content: {} };
    client.store.dispatch(createElements({ elements: [element] }));
    expect(client.sent.flatMap(({ payload }) => getEditedElementIds(payload))).toEqual(['new']);
  });

  it('keeps the edits of somebody who may write but not save in the window, without a notice', async () => {
    const client = start(undefined, 'cy');
    await client.connect();
    client.edit();

    expect([client.sentTypes(), client.notices()]).toEqual([[], []]);
  });
});

describe('unsent edits', () => {
  it('wait for their owner, and the sign-out is not replayed', async () => {
    const client = start();
    await client.connect();
    client.send('ANNS');
    client.store.dispatch({ type: 'LOGOUT', sync: true, clientProcess: true, userId: 'ann' });
    client.send('GUESTS');
    client.signIn('bob');
    await client.connect();
    client.send('BOBS');
    expect(client.sentTypes()).toEqual(['ANNS', 'LOGOUT', 'BOBS']);

    const nextRun = start(client.shelf);
    await nextRun.connect();
    await nextRun.answer();
    expect(nextRun.sentTypes()).toEqual(['ANNS']);
  });

  it('of another tab leave by this one before a request that must not overtake them', async () => {
    const shelf = createMemoryShelf();
    const [client, otherTab] = [start(shelf), start(shelf)];
    await client.connect();
    otherTab.edit();
    await wait(300);
    client.store.dispatch(saveCheckAsked('an edit of this tab', { isThisTabOnly: true }));
    expect(client.sentTypes()).toEqual([]);

    client.store.dispatch(saveCheckAsked('emptying the trash'));
    await wait();
    const hasPassed = () => client.dispatched.some((action) => isEqual(action, saveCheckPassed('emptying the trash')));

    expect([client.sentTypes(), hasPassed()]).toEqual([['ELEMENT_UPDATE'], false]);
    await client.answer();
    expect(hasPassed()).toBe(true);
    expect(fetchBoard).toHaveBeenCalledOnce();
  });

  it('hold up such a request also while the record of their user is still on its way', async () => {
    const earlier = start();
    earlier.edit();
    await wait(300);

    const { store, dispatched, ...client } = createSocketHarness(earlier.shelf);
    store.dispatch(refreshUser({ userId: 'ann', user: { _id: 'ann' } }));
    store.dispatch(saveCheckAsked('an upload'));
    await wait();
    expect(dispatched).not.toContainEqual(saveCheckPassed('an upload'));

    client.signIn('ann');
    client.lines[0]?.onConnect();
    await wait();
    client.sent[0]?.answer?.({ status: 200 });
    await wait();
    expect(dispatched).toContainEqual(saveCheckPassed('an upload'));
  });

  it('do not include what was selected while the line was away, or when it broke', async () => {
    const client = start();
    client.send('COMMENTS_TYPING_STOP', 'A');
    await client.connect();
    await client.answer();
    client.send('COMMENTS_TYPING_PING', 'B');
    client.cut();
    client.send('ELEMENTS_DESELECT_ALL');
    await client.connect();
    expect(client.sentTypes()).toEqual(['A', 'COMMENTS_TYPING_PING', 'B']);
  });

  it('keep their places however often the line breaks, also those that an earlier build had set aside', async () => {
    const earlier = start();
    earlier.send('SET_ASIDE');
    await wait(300);
    for (const [key, entry] of earlier.shelf.read())
      earlier.shelf.write(new Map([[key, { ...(entry as object), setAside: true }]]));

    const client = start(earlier.shelf);
    await wait(1);
    client.send('B');
    for (let count = 0; count < 9; count++) {
      await client.connect();
      client.cut();
    }
    await client.connect();
    await client.answer();
    await client.answer();

    expect(client.sentTypes()).toEqual([...Array(10).fill('SET_ASIDE'), 'B']);
    expect(client.notices()).toEqual([]);
  });
});

it.each([
  [5000, 9999, 'INTERRUPTED'],
  [5000, 10_000, 'DISCONNECTED'],
  [46_000, 0, 'DISCONNECTED'],
])('a loss after %i ms of silence reads, %i ms later, as %s', async (silence, later, status) => {
  const client = start();
  await client.connect();
  await wait(silence);
  client.cut();
  await wait(later);
  expect(client.status()).toBe(status);
});

it('a line counts as silent when an edit has waited for ten seconds in which nothing else has come', async () => {
  const client = start();
  const isSilent = () => selectIsSocketSilent(client.store.getState());
  await client.connect();
  await wait(20_000);
  client.send('A', 'B');
  await wait(9000);
  client.lines[0]?.onPing();
  await wait(9999);
  expect(isSilent()).toBe(false);
  await wait(1);
  expect(isSilent()).toBe(true);

  client.lines[0]?.onAction({ type: 'SOMETHING', remote: true });
  expect(isSilent()).toBe(false);
  await client.answer();
  await wait(9000);
  await client.answer();
  await wait(20_000);
  expect(isSilent()).toBe(false);
});

describe('reading the board again', () => {
  it('follows a reconnection, once the waiting edits are answered', async () => {
    const client = start();
    await client.connect();
    client.cut();
    client.edit();
    await client.connect();
    expect(fetchBoard).not.toHaveBeenCalled();
    await client.answer();
    expect(fetchBoard).toHaveBeenCalledOnce();
  });

  it('follows a fetch that may have overtaken an edit, and is tried again after a failure', async () => {
    vi.mocked(fetchBoard).mockReturnValueOnce(vi.fn().mockRejectedValue(new Error('Network Error')));
    const client = start();
    await client.connect();
    client.edit();
    client.store.dispatch(fetchingAsyncResource('boards', ['board']));
    await client.answer();
    expect(fetchBoard).toHaveBeenCalledOnce();

    client.send('A');
    await client.answer();
    expect(fetchBoard).toHaveBeenCalledTimes(2);
  });

  it('follows an answer during which something was edited', async () => {
    const client = start();
    await client.connect();
    client.store.dispatch(fetchingAsyncResource('boards', ['board']));
    client.edit();
    await client.answer();
    expect(fetchBoard).not.toHaveBeenCalled();
    client.store.dispatch(fetchedAsyncResource('boards', ['board'], {}));
    expect(fetchBoard).toHaveBeenCalledOnce();
  });

  it.each([
    ['note', 1],
    ['other', 0],
  ])('follows a remote edit of "%s" that crosses an own edit of "note": %i', async (id, fetches) => {
    const client = start();
    await client.connect();
    client.edit();
    client.lines[0]?.onAction({ ...updateElement({ id, changes: { title: 'Theirs' } }), remote: true });
    await client.answer();
    expect(fetchBoard).toHaveBeenCalledTimes(fetches);
  });
});

it('sends what was written offline in the order of the writing, though the clock was set back between two starts', async () => {
  const shelf = createMemoryShelf();
  start(shelf).send('A');
  await wait(1000);
  vi.setSystemTime(0);
  const client = start(shelf);
  await wait();
  client.send('B');
  await client.connect();
  await client.answer();
  expect(client.sentTypes()).toEqual(['A', 'B']);
});

it('shows somebody else’s text with the own words in it that are still on their way, and the own title', async () => {
  const client = start();
  await client.connect();
  const write = (text: string, base?: string) => {
    const changes = { title: text, textContent: toText(text) };
    return updateElement({
      id: 'note',
      changes,
      textBases: base ? getTextBases(changes, () => toText(base)) : undefined,
    });
  };
  client.store.dispatch(write('one tall tree', 'one tree'));
  client.store.dispatch(write('one tall green tree', 'one tall tree'));
  client.lines[0]?.onAction({ ...write('one tree here'), remote: true });
  const note = getElements(client.store.getState()).get('note');
  expect(getEditorJsonText(getTextContent(note))).toBe('one tall green tree here');
  expect(getTitle(note)).toBe('one tall green tree');
});

it.each([
  ['a hand', 'a push', false, true, 20],
  ['a push', 'a hand', true, false, 30],
])(
  'leaves a note that %s here and %s elsewhere have moved where the service will',
  async (_own, _their, own, their, y) => {
    const client = start();
    await client.connect();
    const move = (autoPush: boolean, top: number) => ({
      type: ELEMENT_MOVE_MULTI,
      moves: [{ id: 'note', from: onCanvas('board'), location: onCanvas('board', 0, top), autoPush }],
      sync: true,
    });
    client.store.dispatch(move(own, 20));
    client.lines[0]?.onAction({ ...move(their, 30), remote: true });
    expect(getYPosition(getElements(client.store.getState()).get('note'))).toBe(y);
  },
);

it.each([
  ['keeps a note that somebody else has selected before it', undefined, []],
  [
    'gives up a note that somebody else has selected after it, though the answer has come in the same message',
    200,
    ['note'],
  ],
])('%s', async (_name, status, ids) => {
  const client = start();
  await client.connect();
  client.store.dispatch(selectElements({ ids: ['note'] }));
  if (status) client.sent[0].answer?.({ status });
  client.lines[0]?.onAction({ ...selectElements({ ids: ['note'] }), remote: true });
  expect(client.dispatched.at(-1)).toMatchObject({ remote: true, ids });
});

it('sends a text whole that was made from a refused one, over a new connection too, and the next as made from that', async () => {
  const client = start();
  await client.connect();
  for (const title of ['one', 'two', 'three']) {
    client.store.dispatch(updateElement({ id: 'note', changes: { title }, textBases: { caption: null } }));
    await client.answer({ status: title === 'one' ? 403 : 200 });
    client.cut();
    await client.connect();
  }
  const bases = client.sent.map(
    ({ payload }) => 'updates' in payload && (payload.updates as ElementUpdate[])[0].textBases,
  );
  expect(bases).toEqual([{ caption: null }, undefined, { caption: null }]);
});

const REFUSED_DIFF = { status: 409, error: true, name: 'ElementDiffUpdateError' } as const;

it.each(['note', 'not-loaded'])('sends the whole text of %s in the place of a refused difference', async (id) => {
  const client = start();
  await client.connect();
  // The store has gone on to another version, as it does when it reads somebody's newer text.
  client.store.dispatch({ type: 'ELEMENT_DIFF_UPDATE', id, meta: { versionId: 's-1' }, wholeText: 'Mine', sync: true });
  client.send('B');
  await client.answer(REFUSED_DIFF);
  await client.answer();
  await client.answer();

  expect(client.sentTypes()).toEqual(['ELEMENT_DIFF_UPDATE', 'ELEMENT_UPDATE', 'B']);
  expect(client.sent[0].payload).not.toHaveProperty('wholeText');
  expect(client.sent[1].payload).toMatchObject({ updates: [{ id, changes: { textContent: 'Mine' } }] });
  expect(client.notices()).toEqual([]);
});

it('deletes the copy of a to-do list that could not be filled, and leaves that of a column', async () => {
  const client = start();
  await client.connect();
  const copies = ['list', 'column'].map((id) => ({ id, location: onCanvas('board') }));
  client.store.dispatch(
    loadTestElements({ ...copies[0], elementType: 'TASK_LIST' }, { ...copies[1], elementType: 'COLUMN' }),
  );
  const elements = copies.map(({ id }) => ({ originalElementId: 'gone', newElementId: id }));
  client.store.dispatch({ type: 'ELEMENT_DUPLICATE_CONTENTS', elements, sync: true });
  await client.answer({ status: 400 });

  expect(client.notices()).toEqual(['ELEMENT_DUPLICATION_FAILED']);
  expect(client.sent.at(-1)?.payload).toMatchObject({ type: 'ELEMENT_DELETE', id: 'list' });
  expect([...getElements(client.store.getState()).keys()]).toEqual(['board', 'note', 'column']);
});

it('sends the whole table when an edit of it has been refused', async () => {
  const client = start();
  const table = { data: [[{ value: 'a' }, { value: 'b' }]], colWidthsGU: [10, 10] };
  client.store.dispatch(updateElement({ id: 'note', changes: { tableContent: table } }));
  await client.connect();
  await client.answer();
  const data = [[{ value: 'a' }, { value: 'mine' }]];
  client.store.dispatch(updateElement({ id: 'note', changes: {}, ...describeTableEdit(table, { ...table, data }) }));
  expect(JSON.stringify(client.sent[1].payload)).not.toContain('"a"');
  await client.answer(REFUSED_DIFF);
  await client.answer();

  expect(client.sent[2].payload).toMatchObject({ updates: [{ changes: { tableContent: { data } } }] });
  expect(client.notices()).toEqual([]);
});

it.each([
  { fetchFails: false, notices: [] },
  { fetchFails: true, notices: ['LOST_TEXT'] },
])('reads the text again when the service is ahead of a difference: %o', async ({ fetchFails, notices }) => {
  const fetch = fetchFails ? vi.fn().mockRejectedValue(new Error('Network Error')) : vi.fn();
  vi.mocked(fetchElements).mockReturnValue(fetch);
  const client = start();
  await client.connect();
  client.store.dispatch({ type: 'ELEMENT_DIFF_UPDATE', id: 'note', wholeText: 'Mine', sync: true });
  await client.answer({ ...REFUSED_DIFF, code: 'IGNORE_CHANGE' });
  client.send('B');
  await client.answer();

  expect(fetch).toHaveBeenCalledTimes(1);
  expect(client.sentTypes()).toEqual(['ELEMENT_DIFF_UPDATE', 'B']);
  expect(client.notices()).toEqual(notices);
});

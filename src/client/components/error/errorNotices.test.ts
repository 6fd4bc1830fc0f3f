/*
 * Opens notices in a board store and checks which one is left standing, and with what data. The
 * first table runs whole sequences of notices through the reducer, with and without the phone's
 * rule that the first one stays. The other tests cover how refused edits get their names, whether
 * closing a notice leaves the board, and which content the connection errors share.
 */
import { expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { StoredText } from '#common/elements/writtenTexts.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { ERROR_CODES } from '#common/utils/http/httpConstants.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { isHistoryRequest } from '../../routing/routingActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { dismissErrorNotice } from './boardFailureActions.ts';
import { TimeoutErrorContent } from './contents/generalErrorContents.tsx';
import type { ErrorNoticeData } from './errorModalActions.ts';
import { openErrorNotice } from './errorNoticeActions.ts';
import { getActiveErrorNoticeId, getErrorNoticeData } from './errorNoticeSelector.ts';
import { getErrorNoticeContent } from './getErrorNoticeContent.ts';

type Notice = [id: string, data?: ErrorNoticeData];

const PHOTO = { fileKey: 'file 1', filename: 'pond.png' };
const [milk, tea, milkAndTea] = ['Milk', 'Tea', 'Milk and tea'].map(convertSimpleStringToTiptapContent);
/**
 * A notice with a single lost text, which the reducer must carry on through whatever is opened
 * after it.
 */
const lost = (text: StoredText): Notice => ['LOST_TEXT', { lostTexts: [text] }];

// Each row gives the end of the test's name, whether it runs on the phone, the notices in the
// order in which they open, and the id and data that must remain. On the phone a second lost text
// still gets through, because a notice that tells of a refusal is joined to the open one before
// `keepsFirst` counts.
it.each<[string, boolean, Notice[], string, ErrorNoticeData | undefined]>([
  ['replaces the first', false, [['A'], ['B']], 'B', undefined],
  ['waits in vain on the phone', true, [['A'], ['B']], 'A', undefined],
  ['does not bury a text that stands nowhere else', false, [lost(milk), ['B']], 'LOST_TEXT', { lostTexts: [milk] }],
  [
    'shows files beside a text',
    false,
    [lost(milk), ['FILES', { lostFiles: [PHOTO] }], ['B']],
    'LOST_TEXT',
    { lostTexts: [milk], lostFiles: [PHOTO] },
  ],
  ['joins its text to the first', true, [lost(milk), lost(tea)], 'LOST_TEXT', { lostTexts: [milk, tea] }],
  [
    'shows the same text with more in it',
    false,
    [lost(milk), lost(milkAndTea)],
    'LOST_TEXT',
    { lostTexts: [milkAndTea] },
  ],
  [
    'or a third leaves it at that a board has failed',
    false,
    [['A', { isBoardFailure: true }], ['B'], lost(milk)],
    'LOST_TEXT',
    { lostTexts: [milk], isBoardFailure: true },
  ],
  [
    'about the board that has failed hides no edits that were refused there',
    false,
    [
      ['ACTION', { lostEdits: ['"Spade"'] }],
      ['BOARD', { isBoardFailure: true }],
    ],
    'ACTION',
    { lostEdits: ['"Spade"'], isBoardFailure: true },
  ],
  [
    'shows a text beside all that was refused before it',
    false,
    [['ACTION', { lostEdits: ['"Spade"'] }], ['ACTION', { areStrokesKept: true, lostEdits: ['Line'] }], lost(milk)],
    'LOST_TEXT',
    { lostTexts: [milk], areStrokesKept: true, lostEdits: ['"Spade"', 'Line'] },
  ],
])('a second notice %s', (_name, isPhone, notices, id, data) => {
  const { dispatch, getState } = createBoardStore();
  // Set before the first notice opens, since `openErrorNotice` reads the mode at each dispatch and
  // hands it on as `keepsFirst`.
  if (isPhone) getState().get('platform').appMode = QuorvineApplicationMode.mobile;
  for (const [errorNoticeId, noticeData] of notices) dispatch(openErrorNotice({ errorNoticeId, data: noticeData }));
  // `toEqual` passes over keys that are undefined. The reducer writes such keys when it joins
  // refusals, for example `lostFiles` where no file was lost, so a strict comparison would fail
  // here.
  expect([getActiveErrorNoticeId(getState()), getErrorNoticeData(getState())]).toEqual([id, data]);
});

it('names by their words, or else by their kind, what refused edits were about', () => {
  const { dispatch, getState } = createBoardStore(
    { id: 'task', elementType: 'TASK', content: { textContent: convertSimpleStringToTiptapContent('Spade') } },
    { id: 'line', elementType: 'LINE' },
  );
  // Only the refused action is handed over, and no name. The element must therefore still be in
  // the store under that id, and the reducer then joins the second name to the first.
  for (const id of ['task', 'line'])
    dispatch(openErrorNotice({ errorNoticeId: 'A', data: { action: updateElement({ id, changes: {} }) } }));
  // The task has words and is named by them, in quotes; the line has none and is named by its
  // kind.
  expect(getErrorNoticeData(getState())).toMatchObject({ lostEdits: ['"Spade"', 'Line'] });
});

it.each([
  [{ attachmentErrors: ['Too large'] }, 0],
  [{ isBoardFailure: true }, 1],
])('closing a notice about %j leads away %i times', (data, count) => {
  const { dispatch, dispatched } = createBoardStore();
  dispatch(openErrorNotice({ errorNoticeId: 'GENERAL_ERROR', data }));
  // Goes through `dismissErrorNotice` because `closeErrorNotice` merely clears the notice and
  // would never ask the history for another address.
  dispatch(dismissErrorNotice());
  expect(dispatched.filter(isHistoryRequest)).toHaveLength(count);
});

it.each([BOARD_ERROR.TIMEOUT, BOARD_ERROR.CONNECTION_LOST, ERROR_CODES.NETWORK])(
  'blames nothing but the connection for a board that fails with %s',
  (code) => expect(getErrorNoticeContent(code)?.component).toBe(TimeoutErrorContent),
);

import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { range, sum } from 'es-toolkit';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { createAccount } from '#server/app/components/users/createAccount.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { addSampleNotes } from '../lib/sampleNotes.ts';
import type { MembersOrder, MembersReport, MembersTask } from './crowdMembers.ts';
import { formatCells } from './table.ts';

/** In s. */
const WARM_UP = 5;
const DURATION = 20;
/** The edits of each person in a second. */
const EDIT_RATE = 3;
const NOTE_COUNT = 500;
/** The people's own work must not hold up the service, nor count as its. */
const PROCESS_COUNT = 4;
/** Long enough for what follows an edit late, such as notifications. */
const SETTLE_TIME = 2000;

/** The lines to be below with a hundred people, in ms. */
const MAX_DELAY = 50;
const MAX_TIME_PER_EDIT = 1;

async function addBoard({ stores }: TestService, count: number) {
  const users = stores.db.transaction(() =>
    range(count).map((index) => {
      const email = `person${index}@example.com`;
      return createAccount(stores, { email, givenName: 'P', familyName: '', subscribeToProductUpdates: false }, '');
    }),
  );
  const members = await Promise.all(
    users.map(async ({ _id: userId }) => ({ userId, token: await stores.sessions.start(userId, 'LOGIN', null, {}) })),
  );

  const boardId = stores.ids.nextElementId();
  const acl = Object.fromEntries(
    members.map(({ userId }, index) => [userId, index === 0 ? PERMISSION_VALUES.OWNER : PERMISSION_VALUES.FULL_ACCESS]),
  );
  const parentId = users[0]?.rootBoardId ?? '';
  stores.elements.save({ _id: boardId, elementType: 'BOARD', location: { parentId, section: 'CANVAS' }, acl });
  const notes = addSampleNotes(stores, { boardId, userId: members[0]?.userId ?? '', count: NOTE_COUNT });
  return { boardId, noteIds: notes.map(({ id }) => id), members };
}

async function measureMemory() {
  await wait(SETTLE_TIME);
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  const { heapUsed, external } = process.memoryUsage();
  return (heapUsed + external) / 1e6;
}

/** Starts a process with some of the people, and answers the way to tell it what they are to do. */
async function startMembers(task: MembersTask) {
  const child = fork(join(import.meta.dirname, 'crowdMembers.ts'));
  const getReply = async () => (await once(child, 'message'))[0];
  child.send(task);
  await getReply();
  return {
    edit(duration: number): Promise<void> {
      child.send({ command: 'edit', duration: duration * 1000 } satisfies MembersOrder);
      return getReply();
    },
    report(): Promise<MembersReport> {
      child.send({ command: 'report' } satisfies MembersOrder);
      return getReply();
    },
    stop: () => child.disconnect(),
  };
}

/** The delay, in ms, within which this share of the edits has arrived. */
function getDelay(arrivals: readonly number[], share: number) {
  const count = sum(arrivals) * share;
  let seen = 0;
  return arrivals.findIndex((arrived) => {
    seen += arrived;
    return seen >= count;
  });
}

/** Many people edit one board at once. The service runs in this process, so that its time and memory can be read. */
async function measureCrowd(service: TestService, count: number) {
  const { members, ...board } = await addBoard(service, count);
  const groups = await Promise.all(
    range(PROCESS_COUNT).map((group) =>
      startMembers({
        ...board,
        origin: service.origin,
        members: members.filter((_, index) => index % PROCESS_COUNT === group),
        editInterval: 1000 / EDIT_RATE,
      }),
    ),
  );
  const editFor = (duration: number) => Promise.all(groups.map(({ edit }) => edit(duration)));

  await editFor(WARM_UP);
  const memoryBefore = await measureMemory();
  const before = process.cpuUsage();
  await editFor(DURATION);
  const { user, system } = process.cpuUsage(before);
  const reports = await Promise.all(groups.map(({ report }) => report()));
  const memoryAfter = await measureMemory();
  for (const { stop } of groups) stop();

  const editCount = sum(reports.map((report) => report.editCount));
  const slowest = Math.max(...reports.map(({ arrivals }) => arrivals.length));
  const arrivals = range(slowest).map((delay) => sum(reports.map((report) => report.arrivals[delay] ?? 0)));
  return {
    editRate: editCount / DURATION,
    lostCount: editCount * (count - 1) - sum(arrivals),
    medianDelay: getDelay(arrivals, 0.5),
    slowDelay: getDelay(arrivals, 0.99),
    timePerEdit: (user + system) / 1000 / editCount,
    memoryBefore,
    memoryAfter,
  };
}

const judge = (figure: number, unit: string, line: number) =>
  `${figure.toFixed(unit === 'ms' && line < 10 ? 2 : 0)} ${unit} (${figure <= line ? 'within' : 'OVER'} ${line})`;

/** A Markdown table of what it is like for many people to edit one board. */
export async function formatCrowd(count: number) {
  const service = await startTestService();
  try {
    const crowd = await measureCrowd(service, count);
    return formatCells([
      [`${count} people edit one board`, ''],
      ['edits a second', crowd.editRate.toFixed(0)],
      ['edits that did not arrive', `${crowd.lostCount}`],
      ['time to arrive, median', `${crowd.medianDelay} ms`],
      ['the same, 99th of 100', judge(crowd.slowDelay, 'ms', MAX_DELAY)],
      ["the service's processor time for an edit", judge(crowd.timePerEdit, 'ms', MAX_TIME_PER_EDIT)],
      ['memory in use before', `${crowd.memoryBefore.toFixed(0)} MB`],
      ['the same afterwards', `${crowd.memoryAfter.toFixed(0)} MB`],
    ]);
  } finally {
    await service.close();
  }
}

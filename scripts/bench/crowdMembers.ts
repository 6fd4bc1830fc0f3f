// A process of its own, for some of the people whom crowd.ts lets edit one board. It reports what they have seen.
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { sample } from 'es-toolkit';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { getLiveActivityChannel, getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { getSampleText } from '../lib/sampleNotes.ts';

type Member = { userId: string; token: string };

export type MembersTask = {
  origin: string;
  boardId: string;
  noteIds: string[];
  members: Member[];
  /** In ms. */
  editInterval: number;
};

/** `duration` is in ms. */
export type MembersOrder = { command: 'edit'; duration: number } | { command: 'report' };

/** Counts the edits made, and those of others by the time that they took, in whole ms. */
export type MembersReport = { arrivals: number[]; editCount: number };

/** All processes read the same clock. */
const now = () => Number(process.hrtime.bigint()) / 1e6;

const [task]: MembersTask[] = await once(process, 'message');
const { origin, boardId, noteIds, members, editInterval } = task;
let report: MembersReport = { arrivals: [], editCount: 0 };

function noteArrival({ type, timestamp }: { type: string; timestamp: number }) {
  if (type !== ELEMENT_UPDATE) return;
  const delay = Math.round(now() - timestamp);
  report.arrivals[delay] = (report.arrivals[delay] ?? 0) + 1;
}

async function connect(member: Member) {
  const channels = [boardId, getLiveActivityChannel(boardId), getPersonalUserChannel(member.userId)];
  const client = await connectSocket(origin, member, channels);
  client.socket.off(SOCKET_EVENT_NAMES.ACTION).on(SOCKET_EVENT_NAMES.ACTION, noteArrival);
  return client;
}

/** Edits like a window, which waits for the answer to the edit before. The time counts from when the edit was made. */
async function edit({ send }: Awaited<ReturnType<typeof connect>>, duration: number) {
  const end = now() + duration;
  for (let due = now() + Math.random() * editInterval; due < end; due += (0.5 + Math.random()) * editInterval) {
    await wait(Math.max(0, due - now()));
    const changes = { textContent: getSampleText(report.editCount) };
    const updates = [{ id: sample(noteIds), changes, meta: { versionId: randomUUID() } }];
    const { status } = await send({ type: ELEMENT_UPDATE, updates, timestamp: due, emissionId: randomUUID() });
    if (status === 200) report.editCount += 1;
  }
}

const people = await Promise.all(members.map(connect));

async function obey(order: MembersOrder) {
  if (order.command === 'edit') {
    report = { arrivals: [], editCount: 0 };
    await Promise.all(people.map((person) => edit(person, order.duration)));
    return 'done';
  }
  // Behind a round trip nothing can still be on its way.
  await Promise.all(people.map(({ take }) => take()));
  return report;
}

process.on('message', async (order: MembersOrder) => process.send?.(await obey(order)));
process.on('disconnect', () => process.exit());
process.send?.('ready');

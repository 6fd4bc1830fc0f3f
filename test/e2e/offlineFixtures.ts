import type { Page } from '@playwright/test';
import { isEqual } from 'es-toolkit';
import type { JsonNode } from '#common/documentEditor/jsonContent.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { watchDatabase } from '../support/watchDatabase.ts';
import { test as base } from './desktopFixtures.ts';
import { expect } from './fixtures.ts';

type Database = ReturnType<typeof watchDatabase>;

export const test = base.extend<{ database: Database; line: Awaited<ReturnType<typeof startFaultyProxy>> }>({
  line: async ({ service }, use) => {
    const line = await startFaultyProxy(service.port);
    await use(line);
    await line.dispose();
  },
  database: async ({ service }, use) => {
    const database = watchDatabase(service.dataDir);
    await use(database);
    database.close();
  },
});

/** The socket waits up to five seconds between two tries. */
export const RECONNECTION = { timeout: 25_000 };

export const getOverlay = (page: Page) => page.locator('.SocketConnectionStatusError');
export const getReconnectingMark = (page: Page) => page.locator('.connection-interrupted');

const toText = (node?: JsonNode): string => node?.text ?? node?.content?.map(toText).join('') ?? '';
const getText = ({ content }: QVElement) => toText(content?.textContent as JsonNode | undefined);

/** For a note that was only ever added to. Answers all that the database has held of it, oldest first. */
export async function expectWrittenOnceInOrder(database: Database, boardId: string, text: string) {
  await expect.poll(() => database.getChildren(boardId).map(getText), RECONNECTION).toContain(text);
  const notes = database.getChildren(boardId).filter((note) => getText(note) === text);
  expect(notes).toHaveLength(1);

  const history = database.getHistory(notes[0]?._id ?? '');
  const states = history.map((record) => ({ text: getText(record), location: record.location }));
  expect(states.at(-1)?.text).toBe(text);
  for (const [index, state] of states.entries()) {
    const before = states[index - 1];
    expect(isEqual(state, before), `"${state.text}" was written twice`).toBe(false);
    expect(state.text.startsWith(before?.text ?? ''), `"${state.text}" came after "${before?.text}"`).toBe(true);
  }
  return history;
}

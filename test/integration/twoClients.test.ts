import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { isElementInList } from '#common/elements/utils/elementLocationUtils.ts';
import { getScore } from '#common/elements/utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { callApi, signUp } from '#server/testing/apiClient.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { type NodeClient, startNodeClient } from '../support/nodeClient.ts';
import { startServiceProcess } from '../support/serviceProcess.ts';
import { watchDatabase } from '../support/watchDatabase.ts';

const eventually = (check: () => unknown) => vi.waitFor(check, { timeout: 20_000, interval: 20 });

const byId = (records: QVElement[]) =>
  Object.fromEntries(
    records.map(({ _id, elementType, location, content }) => [_id, { elementType, location, content }]),
  );

/** One user on two devices, each with a line of its own to the service. */
async function startDrill() {
  const service = await startServiceProcess();
  onTestFinished(service.dispose);
  const database = watchDatabase(service.dataDir);
  onTestFinished(database.close);
  const { homeId, email, password } = await signUp(service.origin);

  async function startDevice(name: string) {
    const line = await startFaultyProxy(service.port);
    onTestFinished(line.dispose);
    const { token } = (await callApi<{ token: string }>(service.origin, 'auth/login', { body: { email, password } }))
      .body;
    const bufferFile = join(service.dataDir, `${name}.json`);

    async function launch() {
      const client = await startNodeClient({ origin: line.origin, token, bufferFile });
      onTestFinished(client.kill);
      await client.run('openHomeBoard');
      await eventually(async () => expect(await client.run('isConnected')).toBe(true));
      return client;
    }
    const readStoredBuffer = () => (existsSync(bufferFile) ? readFileSync(bufferFile, 'utf8') : '{}');
    return { line, launch, readStoredBuffer, client: await launch() };
  }

  async function expectAgreement(...clients: NodeClient[]) {
    await eventually(async () => {
      for (const client of clients) {
        expect([await client.run('isConnected'), await client.run('countUnsent')]).toEqual([true, 0]);
        const onBoard = (await client.run('getRecords')).filter(({ location }) => location?.parentId === homeId);
        expect(byId(onBoard)).toEqual(byId(database.getChildren(homeId)));
      }
    });
    for (const client of clients) {
      expect((await client.run('getActions')).filter(({ type }) => type === 'ERROR_MODAL_OPEN')).toEqual([]);
    }
  }

  const [laptop, desktop] = await Promise.all([startDevice('laptop'), startDevice('desktop')]);
  const getTitles = (id: string) => database.getHistory(id).map(({ content }) => content?.title);
  return { service, database, laptop, desktop, getTitles, expectAgreement };
}

const countRelayed = async (client: NodeClient, type: string) =>
  (await client.run('getActions')).filter((action) => action.remote && action.type === type).length;

it('applies every edit once and in order while the service is killed again and again', async () => {
  const { service, database, laptop, desktop, getTitles, expectAgreement } = await startDrill();
  const writers = await Promise.all(
    [laptop, desktop].map(async ({ client }, index) => ({
      client,
      id: await client.run('createNote', index * 100),
      titles: [] as string[],
    })),
  );
  async function write(count: number) {
    for (let index = 0; index < count; index++) {
      for (const { client, id, titles } of writers) {
        titles.push(`Draft ${titles.length}`);
        await client.run('rename', id, `Draft ${titles.length - 1}`);
      }
    }
  }
  const movedId = await laptop.client.run('createNote');

  for (let round = 0; round < 2; round++) {
    await expectAgreement(laptop.client, desktop.client);
    await Promise.all([write(40), write(5).then(() => service.stop('SIGKILL'))]);
    await write(10);
    // There, back and there again: the third move equals the first, and is no repeat of it.
    for (const x of [20, 10, 20]) await laptop.client.run('move', movedId, x + round);
    await service.start();
  }

  await expectAgreement(laptop.client, desktop.client);
  for (const { id, titles } of writers) expect(getTitles(id).slice(1)).toEqual(titles);
  const places = database.getHistory(movedId).map(({ location }) => location?.position);
  expect(places.slice(1)).toMatchObject([20, 10, 20, 21, 11, 21].map((x) => ({ x })));
  await eventually(() => expect([laptop.readStoredBuffer(), desktop.readStoredBuffer()]).toEqual(['{}', '{}']));
});

it('does not apply an edit again whose answer was lost, even across a restart of the service', async () => {
  const { service, laptop, desktop, getTitles, expectAgreement } = await startDrill();
  const id = await laptop.client.run('createNote');
  await expectAgreement(laptop.client, desktop.client);

  await Promise.all([laptop.line.loseNextAnswer(), laptop.client.run('rename', id, 'Older')]);
  await eventually(async () => expect(await countRelayed(desktop.client, 'ELEMENT_UPDATE')).toBe(1));
  await desktop.client.run('rename', id, 'Newer');
  await expectAgreement(desktop.client);
  expect(await laptop.client.run('countUnsent')).toBe(1);

  await service.stop('SIGKILL');
  await service.start();
  laptop.line.mend();

  await expectAgreement(laptop.client, desktop.client);
  expect(getTitles(id).slice(1)).toEqual(['Older', 'Newer']);
  expect(await countRelayed(desktop.client, 'ELEMENT_UPDATE')).toBe(1);
});

it('sends at the next start what a client made offline before it crashed', async () => {
  const { laptop, desktop, getTitles, expectAgreement } = await startDrill();
  laptop.line.cut();
  const id = await laptop.client.run('createNote');
  await laptop.client.run('rename', id, 'Written offline');
  await eventually(() => expect(laptop.readStoredBuffer()).toContain('Written offline'));
  await laptop.client.kill();
  laptop.line.mend();

  await expectAgreement(await laptop.launch(), desktop.client);
  expect(getTitles(id).slice(1)).toEqual(['Written offline']);
});

it('keeps the order of 70 insertions at one place of a list, for a second client and after a reload', async () => {
  const { laptop, desktop, expectAgreement } = await startDrill();
  // The new notes do not go behind the first one: next to its score of 0 a gap can be halved a thousand times.
  const place = 2;
  const order = await laptop.client.run('insertNotes', 0, 3);
  for (let insertion = 0; insertion < 70; insertion++) {
    order.splice(place, 0, ...(await laptop.client.run('insertNotes', place, insertion % 4 === 0 ? 5 : 1)));
  }
  await expectAgreement(laptop.client, desktop.client);
  expect(await countRelayed(desktop.client, 'ELEMENTS_RESET_SCORES')).toBeGreaterThan(0);

  for (const client of [laptop.client, desktop.client, await desktop.launch()]) {
    const list = (await client.run('getRecords')).filter(isElementInList).sort(sortByScoreProperty);
    expect(list.map(({ _id }) => _id)).toEqual(order);
    expect(new Set(list.map(getScore)).size).toBe(order.length);
  }
});

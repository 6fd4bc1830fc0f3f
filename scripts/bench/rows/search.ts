/*
 * Measures searches for a single letter over 30 boards of 1,000 notes, and how long they keep the
 * service from other work. The data is seeded first and one search is made without counting it.
 * Five rounds then ask for elements and boards in turn, while a monitor records the delays of the
 * event loop that the service shares with this bench.
 */
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { range } from 'es-toolkit';
import { BOARD_SEARCH_ROUTE, ELEMENT_SEARCH_ROUTE } from '#common/api/searchApi.ts';
import { startTestService } from '#server/testing/testService.ts';
import { addSampleNotes } from '../../lib/sampleNotes.ts';
import { defineBench } from '../bench.ts';

const BOARDS = 30;
const NOTES_ON_EACH = 1000;
const SEARCHES = 5;

export default defineBench({
  rows: {
    elements: { label: 'a one-letter search over 30,000 elements, until the results are there', unit: 'ms', line: 50 },
    boards: { label: 'the same, the list of boards', unit: 'ms', line: 50 },
    wait: { label: 'the same, longest wait of others', unit: 'ms', line: 10 },
  },
  async measure() {
    // This bench has a service of its own: a search looks through the texts of all users.
    const service = await startTestService();
    const { token, userId, homeId } = await service.signUp();
    for (const _ of range(BOARDS))
      addSampleNotes(service.stores, { boardId: service.seed.add('BOARD', homeId), userId, count: NOTES_ON_EACH });

    const search = async (route: string) => {
      const start = performance.now();
      const { status } = await service.request(`${route}?query=e`, { token });
      // A refused search would be quick and look like a good figure.
      if (status !== 200) throw new Error(`The search was answered with ${status}.`);
      return performance.now() - start;
    };
    // The first one waits for the index.
    await search(ELEMENT_SEARCH_ROUTE);

    // The service runs in this process.
    const waits = monitorEventLoopDelay({ resolution: 1 });
    // Switched on only after the first search, so that building the index does not count as a
    // wait.
    waits.enable();
    let [elements, boards] = [0, 0];
    for (const _ of range(SEARCHES)) {
      elements += await search(ELEMENT_SEARCH_ROUTE);
      boards += await search(BOARD_SEARCH_ROUTE);
    }
    waits.disable();
    await service.close();
    // The two times are means of five searches, but the wait is the single worst one. It comes in
    // nanoseconds: 12,000,000 become 12 ms.
    return { elements: elements / SEARCHES, boards: boards / SEARCHES, wait: waits.max / 1e6 };
  },
});

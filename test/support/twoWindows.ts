// Two people, each with a running window, and boards that they share or not.

import { vi } from 'vitest';
import { createElementObject } from '#common/elements/elementRegistry.ts';
import type { ElementType, StoredElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createFastTime, pause } from './fastTime.ts';
import type { openPlainWindow } from './plainWindow.ts';
import type { SteppedService } from './steppedService.ts';
import { SAMPLES } from './undoSteps.ts';

let openWindows: (typeof openPlainWindow)[];

/** Belongs into `beforeAll`. */
export async function loadWindows() {
  openWindows = [];
  for (const _window of ['ada', 'bea']) {
    vi.resetModules();
    openWindows.push((await import('./plainWindow.ts')).openPlainWindow);
  }
}

export type BoardScene = ReturnType<typeof createScene>;

/** Boards of Ada's, of which Bea has the shared one, and an element of the type on one of them. */
export function createScene(
  { stores: { ids, elements } }: SteppedService,
  { type, from }: { type: StoredElementType; from: 'shared' | 'private' },
) {
  const add = (elementType: string, location: object | undefined, content: object, acl?: object) => {
    const _id = ids.nextElementId();
    const whole = createElementObject({ id: _id, elementType: elementType as ElementType, content })?.content;
    elements.save({ _id, elementType, location, content: whole, meta: { creator: 'ada' }, acl } as never);
    return _id;
  };
  const homeId = add('BOARD', undefined, { title: 'Home' }, { ada: 31 });
  const sharedId = add('BOARD', onCanvas(homeId), { title: 'Shared' }, { ada: 31, bea: 15 });
  const privateId = add('BOARD', onCanvas(homeId), { title: 'Private' }, { ada: 31 });
  const columnId = add('COLUMN', onCanvas(sharedId, 200), { title: 'Column' });
  const boardId = from === 'shared' ? sharedId : privateId;
  const linkedId =
    type === 'ALIAS'
      ? add('BOARD', onCanvas(sharedId, 300), {})
      : add('CARD', onCanvas(boardId, 300), SAMPLES.CARD(''));
  const listId = type === 'TASK' ? add('TASK_LIST', onCanvas(boardId, 5, 5), {}) : '';
  const id = add(type, listId ? inList(listId) : onCanvas(boardId, 5, 5), SAMPLES[type](linkedId));
  return { homeId, sharedId, privateId, columnId, linkedId, boardId, id };
}

/** Starts both windows, Bea's on the shared board and Ada's there or on another. */
export async function openBoards(service: SteppedService, { homeId, sharedId }: BoardScene, boardId = sharedId) {
  const windows = ['ada', 'bea'].map((userId, index) =>
    openWindows[index]({
      userId,
      clientId: `${index}${homeId.slice(-5)}`,
      createClient: service.createClient,
      onReplay() {},
      onDelete() {},
    }),
  );
  const [ada, bea] = windows;
  const { runUntil, runThrough } = createFastTime();
  for (const window of windows) window.start();
  await runThrough(Promise.all([ada.visit(boardId), bea.visit(sharedId)]));
  return {
    ada,
    bea,
    /** Until the deed is done. Answers what it answers. */
    async until(deed: unknown) {
      const answer = Promise.resolve(deed);
      await runThrough(answer);
      return (await answer) as string | undefined;
    },
    async settle() {
      await runUntil(() => windows.every((window) => window.countUnsent() === 0));
      await runThrough(pause(1500));
    },
    listDifferences: () => windows.flatMap((window) => window.listDifferences(service.stores.elements.get)),
    close() {
      for (const window of windows) window.close();
    },
  };
}

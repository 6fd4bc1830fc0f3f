import { noop, throttle } from 'es-toolkit';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { randomString } from '#common/uid/randomString.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { idbKeyval } from '../../../utils/services/idbKeyval.ts';
import type { PathStore } from '../drawingEditor/pathStore.ts';
import type { FramedTarget } from '../drawingEditor/saveFramedDrawing.ts';
import { markDraft, unmarkDraft } from './drawingDraftMarks.ts';

const INTERVAL = 5 * SECOND;

type Place = { userId: string; boardId: string };

/** What an editor draws in: an element with a frame of its own, or the board, where `elementId` names an annotation. */
export type DrawingTarget = FramedTarget | { elementId?: string; frame?: undefined; gridSize: number };

/** `paths` are the strokes that were drawn or changed; the other touched ones were erased. */
export type DrawingDraft = Place & { target: DrawingTarget; paths: DrawingPaths; touchedIds: string[] };

export const getDraftKey = (id: string) => `drawingDraft-${id}`;

/**
 * Keeps what is not saved yet on this device, for the case that the page dies. `read` answers nothing while all is
 * saved. A lock tells other windows that the editor is still open: it ends with the page, however that ends.
 */
export function keepDraft(store: PathStore, read: () => DrawingDraft | undefined) {
  // Drafts need locks, which the browser offers only over a safe connection and on the device itself.
  if (!navigator.locks) return { clearIfSaved: noop, end: noop };

  const id = randomString(8);
  let release = noop;
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  let isMarked = false;

  const write = throttle(
    () => {
      const draft = read();
      if (!draft) return;
      if (!isMarked) void navigator.locks.request(getDraftKey(id), () => held);
      isMarked = true;
      markDraft(id, draft);
      idbKeyval.set(getDraftKey(id), draft).catch(noop);
    },
    INTERVAL,
    { edges: ['trailing'] },
  );

  function clear() {
    if (!isMarked) return;
    unmarkDraft(id);
    idbKeyval.del(getDraftKey(id)).catch(noop);
  }

  const unsubscribe = store.subscribe(write);
  return {
    clearIfSaved() {
      if (!read()) clear();
    },
    end() {
      unsubscribe();
      write.cancel();
      clear();
      release();
    },
  };
}

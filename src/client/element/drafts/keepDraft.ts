import { noop, throttle } from 'es-toolkit';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { randomString } from '#common/uid/randomString.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { idbKeyval } from '../../utils/services/idbKeyval.ts';
import type { FramedTarget } from '../drawing/drawingEditor/saveFramedDrawing.ts';
import { markDraft, unmarkDraft } from './draftMarks.ts';

const INTERVAL = 5 * SECOND;

/** What an editor draws in: an element with a frame of its own, or the board, where `elementId` names an annotation. */
export type DrawingTarget = FramedTarget | { elementId?: string; frame?: undefined; gridSize: number };

/** `paths` are the strokes that were drawn or changed; the other touched ones were erased. */
export type DrawingEdit = { target: DrawingTarget; paths: DrawingPaths; touchedIds: string[] };

/** `before` is what the changes replace. */
export type ContentEdit = { elementId: string; changes: Partial<ElementContent>; before: Partial<ElementContent> };

export type TableEdit = { elementId: string; base: TableContent; edited: TableContent };

/** A comment that is not sent yet. */
export type CommentEdit = { threadId: string; text: RichText };

export type UnsavedEdit = DrawingEdit | ContentEdit | TableEdit | CommentEdit;

export type Draft = { userId: string; boardId: string; edit: UnsavedEdit };

export const getDraftKey = (id: string) => `draft-${id}`;

/**
 * Keeps what is not saved yet on this device, for the case that the page dies. `read` answers nothing while all is
 * saved. A lock tells other windows that the editor is still open: it ends with the page, however that ends.
 */
export function keepDraft(read: () => Draft | undefined) {
  // Drafts need locks, which the browser offers only over a safe connection and on the device itself.
  if (!navigator.locks) return { write: noop, clearIfSaved: noop, end: noop };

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

  // A page that closes has saved everything, or has asked whether it may be lost.
  window.addEventListener('pagehide', clear);
  return {
    write,
    clearIfSaved() {
      if (isMarked && !read()) clear();
    },
    end() {
      window.removeEventListener('pagehide', clear);
      write.cancel();
      clear();
      release();
    },
  };
}

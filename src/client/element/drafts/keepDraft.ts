import { compact } from 'es-toolkit';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import type { StoredText } from '#common/elements/writtenTexts.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { randomString } from '#common/uid/randomString.ts';
import { deviceShelf } from '../../offline/unsaved/deviceShelf.ts';
import { isPageOpen, PAGE_ID, showPageAsOpen } from '../../offline/unsaved/openPages.ts';
import { unsavedRecords } from '../../offline/unsaved/unsavedRecords.ts';
import type { FramedTarget } from '../drawing/drawingEditor/saveFramedDrawing.ts';

/** What an editor draws in: an element with a frame of its own, or the board, where `elementId` names an annotation. */
export type DrawingTarget = FramedTarget | { elementId?: string; frame?: undefined; gridSize: number };

/** `paths` are the strokes that were drawn or changed; the other touched ones were erased. `before` is what they were. */
export type DrawingEdit = {
  target: DrawingTarget;
  paths: DrawingPaths;
  before: DrawingPaths;
  touchedIds: string[];
};

/** `before` is what the changes replace. Null: there was nothing. */
export type ContentEdit = { elementId: string; changes: Partial<ElementContent>; before: Partial<ElementContent> };

export type TableEdit = { elementId: string; base: TableContent; edited: TableContent };

/** The next comment of a thread, or another wording of a posted one, which is `before`. */
export type CommentEdit = { inputId: string; text: RichText; before?: unknown };

/** What the notice of lost texts offers, until its reader has kept it or thrown it away. */
export type LostTexts = { lostTexts: readonly StoredText[] };

export type UnsavedEdit = DrawingEdit | ContentEdit | TableEdit | CommentEdit | LostTexts;

/** In the place of a board's id, for what is brought back on whichever board its author opens next. */
export const ANY_BOARD = 'any';

type DraftOwner = { userId: string; boardId: string };

const getPrefix = ({ userId, boardId }: DraftOwner) => `draft ${userId} ${boardId} `;
const createKey = (owner: DraftOwner) => `${getPrefix(owner)}${PAGE_ID} ${randomString(8)}`;

/** The drafts whose editors are open on this page. */
const openKeys = new Set<string>();

/**
 * Keeps what is not saved yet on this device. It stays there, whatever becomes of the editor and the page, until `end`
 * says that it was saved or thrown away.
 */
export function keepDraft(key?: string) {
  let ownKey = key;
  return {
    put(owner: DraftOwner, edit: UnsavedEdit) {
      void showPageAsOpen();
      ownKey ??= createKey(owner);
      openKeys.add(ownKey);
      unsavedRecords.put(ownKey, edit);
    },
    end() {
      if (!ownKey) return;
      openKeys.delete(ownKey);
      unsavedRecords.remove(ownKey);
      ownKey = undefined;
    },
    /** Leaves it to whoever next finds it. */
    release() {
      if (ownKey) openKeys.delete(ownKey);
    },
  };
}

export type KeptDraft = ReturnType<typeof keepDraft>;

/** Takes on the drafts whose editors are gone. Of several tabs that look at the same moment, one gets each. */
export async function takeDrafts(owner: DraftOwner) {
  const found = (await unsavedRecords.list(getPrefix(owner))).filter(([key]) => !openKeys.has(key));
  // Once a draft is this page's, the others ask for this page.
  if (found.length > 0) await showPageAsOpen();
  const taken = await Promise.all(
    found.map(async ([key, edit]) => {
      const pageId = key.slice(getPrefix(owner).length).split(' ')[0];
      if (pageId !== PAGE_ID && (await isPageOpen(pageId))) return undefined;
      const ownKey = createKey(owner);
      openKeys.add(ownKey);
      const isTaken = await deviceShelf.move(key, ownKey);
      return isTaken ? { edit: edit as UnsavedEdit, draft: keepDraft(ownKey) } : undefined;
    }),
  );
  return compact(taken);
}

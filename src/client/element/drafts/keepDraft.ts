import { compact } from 'es-toolkit';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import type { StoredText } from '#common/elements/writtenTexts.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { randomString } from '#common/uid/randomString.ts';
import { deviceShelf } from '../../offline/unsaved/deviceShelf.ts';
import { isPageOpen, PAGE_ID, showPageAsOpen } from '../../offline/unsaved/openPages.ts';
import { unsavedRecords } from '../../offline/unsaved/unsavedRecords.ts';
import type { FramedTarget } from '../drawing/drawingEditor/saveFramedDrawing.ts';
import type { StrokesAction } from '../drawing/refusedStrokes.ts';

/** What an editor draws in: an element with a frame of its own, or the board, where `elementId` names an annotation. */
export type DrawingTarget = FramedTarget | { elementId?: string; frame?: undefined; gridSize: number };

/** A file that the service has refused, or whose element is gone. */
export type LostFile = { fileKey: string; filename: string };

type EditsByKind = {
  /** `paths` are the strokes that were drawn or changed; the other touched ones were erased. `before` is what they were. */
  drawing: { target: DrawingTarget; paths: DrawingPaths; before: DrawingPaths; touchedIds: string[] };
  /** An edit whose author may no longer draw there. */
  refusedStrokes: { refusedStrokes: StrokesAction };
  /** `before` is what the changes replace. Null: there was nothing. */
  content: { elementId: string; changes: Partial<ElementContent>; before: Partial<ElementContent> };
  table: { elementId: string; base: TableContent; edited: TableContent };
  /** The next comment of a thread, or another wording of a posted one, which is `before`. */
  comment: { inputId: string; text: RichText; before?: unknown };
  /** Files for which no elements have been made yet. Without a location they go among the board's unsorted ones. */
  files: { fileKeys: string[]; location?: ElementLocation; creationSource?: ElementCreationSource };
  /** What a notice offers, until its reader has kept it or thrown it away. */
  lostWork: { lostTexts?: StoredText[]; lostFiles?: LostFile[] };
};

export type DraftKind = keyof EditsByKind;
export type EditOf<Kind extends DraftKind> = { kind: Kind } & EditsByKind[Kind];
export type UnsavedEdit = { [Kind in DraftKind]: EditOf<Kind> }[DraftKind];

/** Older builds kept no kind, but each of these fields is only in one. */
const KINDS_BY_FIELD: Record<string, DraftKind> = {
  paths: 'drawing',
  refusedStrokes: 'refusedStrokes',
  changes: 'content',
  edited: 'table',
  inputId: 'comment',
  fileKeys: 'files',
  lostTexts: 'lostWork',
  lostFiles: 'lostWork',
};

const withKind = (edit: object) => {
  const field = Object.keys(KINDS_BY_FIELD).find((each) => each in edit);
  return field ? { kind: KINDS_BY_FIELD[field], ...edit } : edit;
};

/** A file on its way into an element. */
export type UploadEdit = {
  fileKey: string;
  elementId: string;
  /** The element was made for this file, and goes if the file is refused. */
  isNew?: boolean;
  /** For a picture that takes the place of another one. */
  replacement?: Pick<ElementUpdate, 'changes' | 'touchedStrokeIds' | 'expected'> & { mark: string };
  /** The element has been taken away since, maybe by an undo. */
  isTakenBack?: boolean;
};

/** In the place of a board's id, for what is brought back on whichever board its author opens next. */
export const ANY_BOARD = 'any';

/** In the place of a board's id, for files on their way: they go on without a board in view. */
export const UPLOADS = 'uploads';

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
    put(owner: DraftOwner, edit: UnsavedEdit | UploadEdit) {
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

export type TakenDraft<Edit = UnsavedEdit> = { edit: Edit; draft: KeptDraft };

/** Takes on the drafts whose editors are gone. Of several tabs that look at the same moment, one gets each. */
export async function takeDrafts<Edit = UnsavedEdit>(owner: DraftOwner): Promise<TakenDraft<Edit>[]> {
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
      return isTaken ? { edit: withKind(edit as object) as Edit, draft: keepDraft(ownKey) } : undefined;
    }),
  );
  return compact(taken);
}

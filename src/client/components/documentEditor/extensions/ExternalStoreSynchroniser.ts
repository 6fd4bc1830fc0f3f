import { type Editor, Extension } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { type JsonContent, type JsonNode, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { isEqualJson } from '#common/utils/equality.ts';
import { memoizeByRecord } from '#common/utils/memoize.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { SaveContent } from '../elementTextTypes.ts';
import { createEditableDocument } from '../live/createEditableDocument.ts';
import { createOriginTracker } from '../live/originTracker.ts';
import { replaceDocument } from '../live/replaceDocument.ts';

const DEFAULT_DEBOUNCE_TIME = 5 * SECOND;
const DEFAULT_DEBOUNCE_COUNT = 80;
/** A long text takes a while to save, so a save that is due still waits for a gap between two keys. */
const DUE_DEBOUNCE_TIME = 250;
const MAX_DEBOUNCE_COUNT = 2 * DEFAULT_DEBOUNCE_COUNT;

/**
 * A block that stays as it is stays the same record, so that a long text is compared quickly. The editor's attribute
 * records, which have no prototype, would never equal plain ones.
 */
const toJsonNode = memoizeByRecord((node: Node): JsonNode => structuredClone(node.toJSON()));

export const toJsonContent = (doc: Node): JsonContent => ({
  type: JsonNodeType.doc,
  content: doc.children.map(toJsonNode),
});

function createSynchroniser(save: SaveContent) {
  const pausers = new Set<string>();
  let timeoutId: ReturnType<typeof setTimeout> | undefined;
  let unsyncedUpdateCount = 0;
  let lastStoredContent: Node | undefined;
  const origin = createOriginTracker();

  const readContent = (tr: Transaction) => origin.trace(tr, toJsonContent(tr.doc));

  function cancelPendingUpdate() {
    clearTimeout(timeoutId);
    unsyncedUpdateCount = 0;
  }

  function setLastStoredContent(doc: Node) {
    cancelPendingUpdate();
    lastStoredContent = doc;
  }

  /** Answers whether anything was saved. The transaction may bring changes that are not counted yet. */
  function flushUpdate(tr: Transaction, transactionId?: number): boolean {
    const { doc } = tr;
    if (!lastStoredContent || pausers.size || !(unsyncedUpdateCount || tr.docChanged) || doc.eq(lastStoredContent))
      return false;
    setLastStoredContent(doc);
    save(readContent(tr), transactionId);
    return true;
  }

  function debounceUpdate(editor: Editor) {
    const { state } = editor;
    if (!lastStoredContent || pausers.size) return;
    clearTimeout(timeoutId);
    unsyncedUpdateCount++;
    const isDue =
      unsyncedUpdateCount >= DEFAULT_DEBOUNCE_COUNT || state.doc.childCount !== lastStoredContent.childCount;
    if (unsyncedUpdateCount >= MAX_DEBOUNCE_COUNT) flushUpdate(state.tr);
    else timeoutId = setTimeout(() => flushUpdate(editor.state.tr), isDue ? DUE_DEBOUNCE_TIME : DEFAULT_DEBOUNCE_TIME);
  }

  return {
    origin,
    readContent,
    setLastStoredContent,
    flushUpdate,
    debounceUpdate,
    cancelPendingUpdate,
    isSaved: (doc: Node) => !!lastStoredContent && doc.eq(lastStoredContent),
    /** Nothing is saved until everybody who paused has resumed. */
    pauseUpdates: (name: string) => void pausers.add(name),
    resumeUpdates: (name: string) => void pausers.delete(name),
  };
}

type Synchroniser = ReturnType<typeof createSynchroniser>;

declare module '@tiptap/core' {
  interface Storage {
    externalStoreSynchroniser: Synchroniser;
  }
  interface Commands<ReturnType> {
    externalStoreSynchroniser: {
      cancelPendingUpdate: () => ReturnType;
      /** Includes what earlier commands of the same chain changed. */
      flushPendingUpdate: (options?: { transactionId?: number }) => ReturnType;
      /**
       * Takes over the stored text. That is no edit: it is neither saved back nor undone by the editor.
       * `edited` is the same text with what is still to be saved. `isReturning` tells that the user's own undo or redo
       * brings it.
       */
      syncFromExternalStore: (content: JsonContent, edited?: JsonContent, isReturning?: boolean) => ReturnType;
    };
  }
}

/** Saves the whole document: after a pause, soon after many changes or when blocks come or go, and at the end. */
export const ExternalStoreSynchroniser = Extension.create<{ onDebouncedUpdate: SaveContent }, Synchroniser>({
  name: 'externalStoreSynchroniser',

  addStorage() {
    return createSynchroniser(this.options.onDebouncedUpdate);
  },

  onBeforeCreate() {
    const { editor, storage } = this;
    const flush = () => void storage.flushUpdate(editor.state.tr);

    // The "create" event comes a turn late, after the first keys may have been typed.
    editor.on('mount', () => {
      storage.setLastStoredContent(editor.state.doc);
      storage.origin.start(editor.state.tr, editor.options.content as JsonContent);
    });
    editor.on('transaction', ({ transaction, appendedTransactions }) => {
      for (const each of [transaction, ...appendedTransactions]) storage.origin.note(each);
    });
    editor.on('update', () => storage.debounceUpdate(editor));
    editor.on('blur', flush);
    window.addEventListener('beforeunload', flush);
    editor.on('destroy', () => {
      flush();
      storage.cancelPendingUpdate();
      window.removeEventListener('beforeunload', flush);
    });
  },

  addCommands() {
    return {
      cancelPendingUpdate:
        () =>
        ({ dispatch }) => {
          if (dispatch) this.storage.cancelPendingUpdate();
          return true;
        },
      flushPendingUpdate:
        (options) =>
        ({ tr, dispatch }) => {
          if (dispatch) this.storage.flushUpdate(tr, options?.transactionId);
          return true;
        },
      syncFromExternalStore:
        (content, edited = content, isReturning) =>
        ({ editor, tr, state, dispatch }) => {
          if (!dispatch) return true;
          const isUnsaved = !isEqualJson(edited, content);
          const { origin } = this.storage;
          const after = createEditableDocument(edited, state.schema);
          replaceDocument(tr, after, origin.createCharacterReader(tr, after, edited), isReturning);
          origin.start(tr, edited);
          tr.setMeta('preventUpdate', true).setMeta('addToHistory', false);
          this.storage.setLastStoredContent(isUnsaved ? createEditableDocument(content, state.schema) : tr.doc);
          if (isUnsaved) this.storage.debounceUpdate(editor);
          return true;
        },
    };
  },
});

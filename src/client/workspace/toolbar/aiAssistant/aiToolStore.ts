import type { AiConversationStub, PromptShortcut } from '#common/api/aiApi.ts';
import { type AiResult, createAiId } from './aiToolUtils.ts';

export type LocalConversationState = AiConversationStub & {
  fetching: boolean;
  /** One that was begun here counts as fetched. */
  fetched: boolean;
  /** Present while an answer arrives; aborting it cancels the answer. */
  stream?: AbortController;
  error: string | null;
  results: AiResult[];
  followups: string[];
  /** The way down the tree of shortcuts, without its root. */
  selectedPromptShortcuts: PromptShortcut[];
};

type AiToolState = {
  /** Newest first. */
  conversations: LocalConversationState[];
  currentConversationId: string;
  isHistoryFetched: boolean;
};

const BLANK = { fetching: false, fetched: false, error: null, results: [], followups: [], selectedPromptShortcuts: [] };

const createConversation = (): LocalConversationState => ({ ...BLANK, _id: createAiId(), title: '', fetched: true });

export const isInHistory = ({ fetched, results }: LocalConversationState) => !fetched || results.length > 0;

export function createAiToolStore() {
  const listeners = new Set<() => void>();
  const first = createConversation();
  let state: AiToolState = { conversations: [first], currentConversationId: first._id, isHistoryFetched: false };

  function set(changes: Partial<AiToolState>) {
    state = { ...state, ...changes };
    for (const listener of listeners) listener();
  }

  const find = (id: string) => state.conversations.find(({ _id }) => _id === id);

  return {
    getState: () => state,
    getConversation: (id: string): LocalConversationState => find(id) ?? { ...BLANK, _id: id, title: '' },
    select: (id: string) => set({ currentConversationId: id }),

    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },

    update(id: string, changes: Partial<LocalConversationState>) {
      set({ conversations: state.conversations.map((entry) => (entry._id === id ? { ...entry, ...changes } : entry)) });
    },

    selectNew() {
      const fresh = createConversation();
      set({ conversations: [fresh, ...state.conversations.filter(isInHistory)], currentConversationId: fresh._id });
    },

    loadStubs(stubs: AiConversationStub[]) {
      const unknown = stubs.filter(({ _id }) => !find(_id)).map((stub) => ({ ...BLANK, ...stub }));
      set({ conversations: [...state.conversations, ...unknown], isHistoryFetched: true });
    },
  };
}

export type AiToolStore = ReturnType<typeof createAiToolStore>;

let kept: { userId: string | null | undefined; store: AiToolStore } | undefined;

/** Kept outside the views: the tool leaves the toolbar whenever something is selected. */
export function getAiToolStore(userId: string | null | undefined) {
  if (!kept || kept.userId !== userId) kept = { userId, store: createAiToolStore() };
  return kept.store;
}

import type { AiConversationStub, PromptShortcut } from '#common/api/aiApi.ts';
import { type AiResult, createAiId } from './aiToolUtils.ts';

/** In milliseconds, as the style sheet has it. */
export const AI_TRANSITION_GROUP_DURATION = 400;

export const AiToolMode = { HISTORY: 'HISTORY', PROMPTS: 'PROMPTS' } as const;
export type AiToolMode = keyof typeof AiToolMode;

export const AiTransitionDirection = { UP: 'up', DOWN: 'down' } as const;
export type AiTransitionDirection = (typeof AiTransitionDirection)[keyof typeof AiTransitionDirection];

export type LocalConversationState = AiConversationStub & {
  fetching: boolean;
  /** A conversation that was begun here counts as fetched. */
  fetched: boolean;
  /** Present while an answer arrives; aborting it cancels the answer. */
  stream?: AbortController;
  error: string | null;
  results: AiResult[];
  followups: string[];
  /** The follow-ups have only just come, and are written out word by word. */
  streamingFollowupPrompts?: boolean;
  /** The way down the tree of shortcuts, without its root. */
  selectedPromptShortcuts: PromptShortcut[];
};

export type AiToolState = {
  /** Newest first. */
  conversations: LocalConversationState[];
  currentConversationId: string;
  isHistoryFetched: boolean;
  mode: AiToolMode;
  /** Where the way back from a conversation leads. */
  returnMode: AiToolMode;
  transitionDirection: AiTransitionDirection;
};

const DEFAULT_LOCAL_CONVERSATION_STATE = {
  fetching: false,
  fetched: false,
  error: null,
  results: [],
  followups: [],
  selectedPromptShortcuts: [],
};

const createConversation = (): LocalConversationState => ({
  ...DEFAULT_LOCAL_CONVERSATION_STATE,
  _id: createAiId(),
  title: '',
  fetched: true,
});

const isInHistory = ({ fetched, results }: LocalConversationState) => !fetched || results.length > 0;

const findConversation = ({ conversations }: AiToolState, id: string): LocalConversationState =>
  conversations.find(({ _id }) => _id === id) ?? { ...DEFAULT_LOCAL_CONVERSATION_STATE, _id: id, title: '' };

export const getCurrentConversation = (state: AiToolState) => findConversation(state, state.currentConversationId);

export const getConversationHistory = ({ conversations }: AiToolState) => conversations.filter(isInHistory);

export const hasAiHistory = (state: AiToolState) => getConversationHistory(state).length > 0;

export function isCurrentConversationStarted(state: AiToolState) {
  const conversation = getCurrentConversation(state);
  return isInHistory(conversation) || conversation.selectedPromptShortcuts.length > 0;
}

export function createAiToolStore() {
  const listeners = new Set<() => void>();
  const first = createConversation();
  let state: AiToolState = {
    conversations: [first],
    currentConversationId: first._id,
    isHistoryFetched: false,
    mode: AiToolMode.PROMPTS,
    returnMode: AiToolMode.PROMPTS,
    transitionDirection: AiTransitionDirection.UP,
  };

  function set(changes: Partial<AiToolState>) {
    state = { ...state, ...changes };
    for (const listener of listeners) listener();
  }

  return {
    getState: () => state,
    set,
    getConversation: (id: string) => findConversation(state, id),

    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },

    updateConversation(id: string, changes: Partial<LocalConversationState>) {
      set({ conversations: state.conversations.map((entry) => (entry._id === id ? { ...entry, ...changes } : entry)) });
    },

    selectNewConversation() {
      const fresh = createConversation();
      set({ conversations: [fresh, ...getConversationHistory(state)], currentConversationId: fresh._id });
    },

    loadConversationStubs(stubs: AiConversationStub[]) {
      const unknown = stubs.filter(({ _id }) => !state.conversations.some((known) => known._id === _id));
      const added = unknown.map((stub) => ({ ...DEFAULT_LOCAL_CONVERSATION_STATE, ...stub }));
      set({ conversations: [...state.conversations, ...added], isHistoryFetched: true });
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

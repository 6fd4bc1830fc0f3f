import { afterEach, expect, it, vi } from 'vitest';
import { fetchEventSource } from '#client/utils/services/http/fetchEventSource.ts';
import { http } from '#client/utils/services/http/http.ts';
import type { AiStreamEvent } from '#common/api/aiApi.ts';
import { handlePromptSubmit, openConversation } from './aiConversations.ts';
import { createAiToolStore } from './aiToolStore.ts';
import { getLimitedIdeaContent } from './boardContentPrompt.ts';
import { createUserPromptMessage } from './promptShortcuts.ts';

vi.mock('#client/utils/services/http/fetchEventSource.ts');
vi.mock('#client/utils/services/http/http.ts');
afterEach(() => vi.useRealTimers());

const IDEA = { idea: { type: 'idea', text: 'Herbs' } } as const;
const ERROR = { error: { message: 'Busy' } };

it.each<[string, Partial<AiStreamEvent>[], string[], string | null]>([
  ['nothing', [], [], null],
  ['only an error', [ERROR], [], 'Busy'],
  ['a colour that is none', [{ idea: { type: 'color', text: 'Red', hex: 'url(x)' } }], [], null],
  ['an idea with an error', [{ ...IDEA, ...ERROR }], ['PROMPT_HISTORY', 'CARD'], 'Busy'],
])('cuts off a stream that hangs after %s', async (_name, events, types, error) => {
  vi.useFakeTimers();
  const store = createAiToolStore();
  const conversationId = store.getState().currentConversationId;
  vi.mocked(http).mockRejectedValue(new Error('offline'));
  vi.mocked(fetchEventSource).mockImplementation(({ onmessage, signal }) => {
    for (const event of events) onmessage?.({ data: JSON.stringify({ conversationId, ...event }) });
    return new Promise((resolve) => signal?.addEventListener('abort', () => resolve()));
  });

  void handlePromptSubmit(store, conversationId, [createUserPromptMessage('A garden')]);
  await vi.advanceTimersByTimeAsync(30_000);

  const conversation = store.getConversation(conversationId);
  expect(conversation).toMatchObject({ stream: undefined, error });
  expect(conversation.results.map(({ elementType }) => elementType)).toEqual(types);
});

it('loads a conversation at the second try, without its hidden messages', async () => {
  const store = createAiToolStore();
  store.loadConversationStubs([{ _id: 'old', title: 'Old' }]);
  vi.mocked(http).mockRejectedValue(new Error('offline'));
  await openConversation(store, 'old');
  expect(store.getConversation('old')).toMatchObject({ fetching: false, error: expect.any(String) });

  const messages = [createUserPromptMessage('Shown'), createUserPromptMessage('No', { user: false, assistant: true })];
  vi.mocked(http, { partial: true }).mockResolvedValue({ data: { conversation: { messages } } });
  await openConversation(store, 'old');
  expect(store.getConversation('old')).toMatchObject({ error: null, results: [{ text: 'Shown' }] });
});

it('fills the budget of a prompt with the ideas that still fit', () => {
  const ideas = ['one', 'x'.repeat(100), 'two', 'six'].map((text) => ({ type: 'idea', text }) as const);
  expect(getLimitedIdeaContent(ideas, 16).map(({ text }) => text)).toEqual(['one', 'two']);
});

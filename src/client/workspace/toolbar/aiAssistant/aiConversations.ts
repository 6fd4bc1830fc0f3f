import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { isGlobalDebugEnabled } from '#client/debug/debugUtil.ts';
import { logger } from '#client/logger/logger.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { fetchEventSource } from '#client/utils/services/http/fetchEventSource.ts';
import { http } from '#client/utils/services/http/http.ts';
import { IdeaType } from '#common/ai/aiIdeaConversionUtils.ts';
import {
  AI_CONVERSATIONS_ROUTE,
  AI_STREAM_ROUTE,
  AI_TITLE_ROUTE,
  type AIConversationMessage,
  type AiConversation,
  type AiConversationStub,
  type AiPromptRequest,
  type AiStreamEvent,
  CONVERSATION_HISTORY_LIMIT,
} from '#common/api/aiApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { AiToolStore } from './aiToolStore.ts';
import {
  type AiResult,
  AiResultType,
  convertConversationMessagesToResultObjects,
  convertIdeaToResult,
  createAiId,
  createPromptResult,
  getLastFollowups,
} from './aiToolUtils.ts';

const STREAM_TIME_LIMIT = 30 * SECOND;
/** After this time the longest follow-up is written out. */
const FOLLOWUP_TIME = 2 * SECOND;
const GENERAL_ERROR = 'Something went wrong. Please try again.';

export async function fetchConversationHistory(store: AiToolStore) {
  if (store.getState().isHistoryFetched) return;
  try {
    const request = { url: AI_CONVERSATIONS_ROUTE, params: { limit: CONVERSATION_HISTORY_LIMIT } };
    store.loadConversationStubs((await http<{ conversations: AiConversationStub[] }>(request)).data.conversations);
  } catch (error) {
    logger.error('Error fetching conversation history stubs', error);
  }
}

/** A conversation that could not be loaded is asked for again when it is next opened. */
export async function openConversation(store: AiToolStore, id: string) {
  store.set({ currentConversationId: id });
  const { fetched, fetching } = store.getConversation(id);
  if (fetched || fetching) return;

  store.updateConversation(id, { fetching: true, error: null });
  try {
    const url = `${AI_CONVERSATIONS_ROUTE}/${encodeURIComponent(id)}`;
    const { messages } = (await http<{ conversation: AiConversation }>({ url })).data.conversation;
    const results = convertConversationMessagesToResultObjects(messages);
    store.updateConversation(id, { fetching: false, fetched: true, results, followups: getLastFollowups(messages) });
  } catch (error) {
    logger.error('Error fetching conversation', error);
    store.updateConversation(id, { fetching: false, error: describeFailure(error, GENERAL_ERROR) });
  }
}

async function fetchTitle(store: AiToolStore, data: AiPromptRequest) {
  const answer = await http<{ conversation: AiConversationStub }>({ url: AI_TITLE_ROUTE, method: 'post', data });
  store.updateConversation(data.conversationId, { title: answer.data.conversation.title });
}

const appendResult = (store: AiToolStore, id: string, result: AiResult) =>
  store.updateConversation(id, { results: [...store.getConversation(id).results, result] });

function receiveEvent(store: AiToolStore, data: string) {
  try {
    const { conversationId: id, idea, debug, error }: AiStreamEvent = JSON.parse(data);
    if (error) store.updateConversation(id, { error: error.message });
    if (idea?.type === IdeaType.FOLLOWUP) {
      store.updateConversation(id, { followups: [...store.getConversation(id).followups, idea.text] });
    }

    const result = idea && convertIdeaToResult(idea);
    if (result) {
      appendResult(store, id, result);
      sendAmplitudeEvent({
        eventType: 'AI result generated',
        eventProperties: { elementType: result.elementType },
      });
    } else if (debug && isGlobalDebugEnabled()) {
      appendResult(store, id, { uuid: createAiId(), elementType: AiResultType.DEBUG_INFO, debugInfo: debug });
    }
  } catch (error) {
    logger.error('AI: Could not parse stream result', error);
  }
}

async function streamAnswer(store: AiToolStore, data: AiPromptRequest, stream: AbortController) {
  const guard = setTimeout(() => stream.abort(), STREAM_TIME_LIMIT);
  let refusal: string | undefined;
  try {
    await fetchEventSource({
      url: AI_STREAM_ROUTE,
      data,
      signal: stream.signal,
      async onopen(response) {
        if (!response.ok) refusal = (await response.json()).error.message || 'Unknown error';
      },
      onmessage: (event) => receiveEvent(store, event.data),
    });
  } catch (error) {
    if (!refusal) logger.error('AI: Fetching stream result', error);
    store.updateConversation(data.conversationId, { error: refusal ?? describeFailure(error, GENERAL_ERROR) });
  } finally {
    clearTimeout(guard);
  }
}

/** Resolves when the answer has ended, with whether anything came. If not, all is as it was before the prompt. */
export async function handlePromptSubmit(store: AiToolStore, id: string, prompts: AIConversationMessage[]) {
  const { title, results, followups, selectedPromptShortcuts } = store.getConversation(id);
  const request = { conversationId: id, prompts };
  const prompt = createPromptResult(prompts.findLast(({ visibility }) => visibility.user)?.content ?? '');
  const stream = new AbortController();

  store.updateConversation(id, {
    stream,
    error: null,
    results: [...results, prompt],
    followups: [],
    selectedPromptShortcuts: [],
  });
  // Without a title the next prompt asks again.
  if (!title) fetchTitle(store, request).catch(() => {});
  await streamAnswer(store, request, stream);

  const isAnswered = store.getConversation(id).results.at(-1) !== prompt;
  const former = { results, followups, selectedPromptShortcuts };
  store.updateConversation(id, { stream: undefined, ...(isAnswered ? { streamingFollowupPrompts: true } : former) });
  if (isAnswered) setTimeout(store.updateConversation, FOLLOWUP_TIME, id, { streamingFollowupPrompts: false });
  return isAnswered;
}

/*
 * Serves the assistant's shortcuts, a user's stored conversations, their titles, streamed answers
 * and feedback reports. Title and stream requests both pass through readPromptRequest before
 * anything is stored. Conversations are looked up by the user of the call together with the id
 * that the client sent. An answer is worked out in full at once, then stored and sent piece by
 * piece.
 */
import { Readable } from 'node:stream';
import { clamp, delay, sumBy } from 'es-toolkit';
import { convertIdeasToStructuredText, getEstimatedTokenLength } from '#common/ai/aiIdeaConversionUtils.ts';
import {
  AI_FEEDBACK_OPTIONS,
  type AiFeedbackReport,
  type AiFeedbackRequest,
} from '#common/ai/aiModerationConstants.ts';
import {
  AI_CONVERSATIONS_ROUTE,
  AI_FEEDBACK_ROUTE,
  AI_SHORTCUTS_ENTRY,
  AI_STREAM_ROUTE,
  AI_TITLE_ROUTE,
  type AIConversationMessage,
  type AiDebugInfo,
  type AiPromptRequest,
  type AiStreamEvent,
  CONVERSATION_HISTORY_LIMIT,
} from '#common/api/aiApi.ts';
import { isStaffUser } from '#common/users/utils/userPropertyUtils.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { anyFields, flag, listOf, oneOf, optional, record, text, textUpTo } from '../../parsers.ts';
import { requireRoomForConversation } from '../elementStore/dailyRoom.ts';
import { createObjectId } from '../ids/idSource.ts';
import { answer, suggestTitle } from './answerRules.ts';
import { ASSISTANT_SHORTCUTS } from './assistantShortcuts.ts';
import { getConversations } from './conversationStore.ts';

const MAX_LISTED = 100;
/**
 * Limits single texts as well as the whole request once it is serialized, in characters.
 */
const MAX_REQUEST_LENGTH = 20_000;
/** Ideas that arrive one by one are easier to follow. */
const IDEA_INTERVAL = 80;

/**
 * Only the role `user` gets through, so a client cannot pass off its own text as an earlier reply
 * of the assistant.
 */
const parsePromptRequest = record<AiPromptRequest>({
  conversationId: text,
  prompts: listOf(
    record<AIConversationMessage>({
      role: oneOf(['user']),
      content: textUpTo(MAX_REQUEST_LENGTH),
      visibility: record({ user: flag, assistant: flag }),
    }),
  ),
});

const parseFeedback = record<AiFeedbackRequest>({
  conversationId: text,
  title: optional(text),
  feedbackCategories: listOf(oneOf(AI_FEEDBACK_OPTIONS.map(({ id }) => id))),
  debugInfo: optional(anyFields),
  text: optional(textUpTo(MAX_REQUEST_LENGTH)),
});

/**
 * The room is checked before the body is parsed, so a user without room is turned away whatever
 * the prompt looks like.
 */
function readPromptRequest({ db, user, body }: UserCall) {
  requireRoomForConversation(db, user._id);
  const request = parsePromptRequest(body);
  // The limit on each content does not bound their sum: three prompts of 8,000 characters pass one
  // by one and fail here together.
  if (JSON.stringify(request).length > MAX_REQUEST_LENGTH) throw badRequest('This prompt is too long.');
  // One prompt with text is enough, and blank ones beside it are let through.
  if (!request.conversationId || !request.prompts.some(({ content }) => content.trim())) {
    throw badRequest('Please write a prompt first.');
  }
  return request;
}

function listConversations({ db, user, query }: UserCall) {
  // A missing, unreadable or zero limit becomes CONVERSATION_HISTORY_LIMIT. Otherwise 2.9 becomes
  // 2, -4 becomes 1 and 500 becomes 100.
  const limit = clamp(Math.trunc(Number(query.limit)) || CONVERSATION_HISTORY_LIMIT, 1, MAX_LISTED);
  return { conversations: getConversations(db, user._id).getNewest(limit) };
}

/**
 * An unknown id is no error here; it yields a conversation without title or messages.
 */
const getConversation = ({ db, user, params }: UserCall) => ({
  conversation: getConversations(db, user._id).get(params.id ?? ''),
});

function nameConversation(call: UserCall) {
  const { db, user } = call;
  const { conversationId, prompts } = readPromptRequest(call);
  const conversations = getConversations(db, user._id);
  // A title stays once it is set, and an empty one counts as missing.
  const title = conversations.get(conversationId).title || suggestTitle(prompts);
  conversations.update(conversationId, { title });
  return { conversation: { _id: conversationId, title } };
}

/**
 * The usage figures are estimates from the text. The prompts are those of this request alone,
 * although the answer also draws on the earlier messages.
 */
const getDebugInfo = (prompt: AIConversationMessage[], completionContent: string): AiDebugInfo => ({
  prompt,
  completionContent,
  usage: {
    model: 'rules',
    prompts: sumBy(prompt, ({ content }) => getEstimatedTokenLength(content)),
    completions: getEstimatedTokenLength(completionContent),
  },
});

const toServerSentEvent = (event: AiStreamEvent) => `data: ${JSON.stringify(event)}\n\n`;

/** Stores the answer idea by idea, so a client that leaves finds later what it was sent. */
async function* sendAnswer({ db, user }: UserCall, { conversationId, prompts }: AiPromptRequest) {
  const conversations = getConversations(db, user._id);
  // The stored messages come first, so that a request such as "more like this" finds its topic and
  // earlier ideas are not repeated.
  const asked = [...conversations.get(conversationId).messages, ...prompts];
  const ideas = answer(asked);

  for (const [index, idea] of ideas.entries()) {
    // The reply grows by one idea each round. Five ideas and three follow-ups make eight updates,
    // each replacing the message list with the prompts and the reply so far.
    const content = convertIdeasToStructuredText(ideas.slice(0, index + 1));
    const reply = { role: 'assistant', content, visibility: { user: true, assistant: true } };
    conversations.update(conversationId, { messages: [...asked, reply] });
    yield toServerSentEvent({ conversationId, idea });
    await delay(IDEA_INTERVAL);
  }
  if (isStaffUser(user)) {
    yield toServerSentEvent({ conversationId, debug: getDebugInfo(prompts, convertIdeasToStructuredText(ideas)) });
  }
}

function streamAnswer(call: UserCall) {
  // This must run before the stream exists, so that a refusal can still be sent as an ordinary
  // error status.
  const request = readPromptRequest(call);
  call.setHeaders({ 'Content-Type': 'text/event-stream' });
  // The generator runs only as the stream is read. When the stream is destroyed, the generator
  // ends and stores no further ideas.
  return Readable.from(sendAnswer(call, request));
}

function addFeedbackReport({ db, user, body, reportLimit }: UserCall) {
  // Comes before parsing, so the limit applies to malformed reports too.
  reportLimit.requireTurn(user._id);
  const request = parseFeedback(body);
  if (JSON.stringify(request).length > MAX_REQUEST_LENGTH) throw badRequest('The report is too long.');

  // The request is spread first, so the fields set after it win over any of the same name.
  const report: AiFeedbackReport = {
    ...request,
    _id: createObjectId(),
    userId: user._id,
    status: 'Open',
    updatedAt: Date.now(),
  };
  // The id, status and time are stored both in columns and inside the record, so a later change
  // has to reach both places.
  const values = [report._id, report.status, report.updatedAt, JSON.stringify(report)];
  db.run('INSERT INTO ai_feedback_reports (id, status, updated_at, record) VALUES (?, ?, ?, ?)', ...values);
  return {};
}

const getShortcuts = () => ({ prompt: ASSISTANT_SHORTCUTS });

export const aiRoutes: Route[] = [
  { method: 'GET', path: `cms/${AI_SHORTCUTS_ENTRY}`, access: 'guest', handle: getShortcuts },
  { method: 'GET', path: 'cms/ai-assistant-shortcuts', access: 'guest', handle: getShortcuts },
  { method: 'GET', path: AI_CONVERSATIONS_ROUTE, handle: listConversations },
  { method: 'GET', path: `${AI_CONVERSATIONS_ROUTE}/:id`, handle: getConversation },
  { method: 'POST', path: AI_TITLE_ROUTE, handle: nameConversation },
  { method: 'POST', path: AI_STREAM_ROUTE, handle: streamAnswer },
  { method: 'POST', path: AI_FEEDBACK_ROUTE, handle: addFeedbackReport },
];

/*
 * Tests the assistant first through the answer function alone, then over HTTP against a running
 * server. The server tests act as users of a shared scene and read the database directly where the
 * routes do not show what was stored.
 */
import { expect } from 'vitest';
import { convertIdeasToStructuredText, parseStructuredTextIdeas } from '#common/ai/aiIdeaConversionUtils.ts';
import type { AiConversation, AiStreamEvent } from '#common/api/aiApi.ts';
import { callApi } from '#server/testing/apiClient.ts';
import { it } from '#server/testing/sharedBoard.ts';
import { answer } from './answerRules.ts';

const message = (content: string, role = 'user') => ({ role, content, visibility: { user: true, assistant: true } });

const postToStream = (origin: string, token: string, body: object) =>
  fetch(`${origin}/api/ai/conversations/stream`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });

// Each row gives the user's prompts, then the type and some words of the first idea expected. The
// rows cover a palette picked by mood, a color word that belongs to the topic, `$&` taken
// literally, a topic kept over two further requests, and an element of a board that comes before
// the general tasks.
it.for([
  [['Suggest a color palette for a herb garden'], 'color', 'Pine'],
  [['Brainstorm ideas for a color wheel'], 'idea', 'version of a color wheel that'],
  [['a gift for $&'], 'idea', 'version of “a gift for $&” that'],
  [['Ideas for a fair', 'List the tasks for this', 'Generate more like this'], 'task', 'goal for a fair in'],
  [['Next steps for this board \n###\ntext: Fair\n###\ntext: Tents'], 'task', 'next step for “Tents”'],
] as const)('answers %j', ([prompts, type, words]) => {
  expect(answer(prompts.map((text) => message(text)))[0]).toMatchObject({ type, text: expect.stringContaining(words) });
});

it('never repeats an idea, and says when it has run out', () => {
  const messages = [message('Ideas for a fair')];
  // Twelve idea patterns last for rounds of five, five and two, so the fourth round can only say
  // that nothing is left.
  const ideas = Array.from({ length: 4 }, () => {
    const reply = answer(messages);
    // The reply goes back in as structured text, because that is where the next answer looks for
    // ideas already given.
    messages.push(message(convertIdeasToStructuredText(reply), 'assistant'), message('Generate more like this'));
    return reply.filter(({ type }) => type !== 'followup');
  }).flat();

  expect(new Set(ideas.map(({ text }) => text)).size).toBe(ideas.length);
  expect(ideas.at(-1)?.type).toBe('other');
});

it('keeps a streamed answer for the user who asked, and for nobody else', async ({ scene: { origin, ann, eve } }) => {
  const body = { conversationId: 'c1', prompts: [message('ideas for a fair')] };
  const response = await postToStream(origin, ann.token, body);
  // The response is there as soon as its headers are, so the title is stored while ideas may still
  // be arriving. Neither update may wipe out what the other wrote.
  await callApi(origin, 'ai/conversations/title', { token: ann.token, body });
  // A blank line ends each event, so the trimmed body splits into one piece per event.
  const lines = (await response.text()).trim().split('\n\n');
  const events = lines.map((line): AiStreamEvent => JSON.parse(line.slice('data: '.length)));

  const read = async (token: string) => ({
    ...(await callApi<{ conversations: unknown }>(origin, 'ai/conversations', { token })).body,
    ...(await callApi<{ conversation: AiConversation }>(origin, 'ai/conversations/c1', { token })).body,
  });
  const { conversations, conversation } = await read(ann.token);
  expect(conversations).toEqual([{ _id: 'c1', title: 'Ideas for a fair' }]);
  // Message 0 is the prompt and message 1 the reply. A staff user would also get a debug event
  // without an idea, and the lists would differ.
  expect(parseStructuredTextIdeas(conversation.messages[1]?.content ?? '')).toEqual(events.map(({ idea }) => idea));
  // The same conversation id under another user finds no row and reads as an empty conversation.
  expect(await read(eve.token)).toEqual({ conversations: [], conversation: { _id: 'c1', title: '', messages: [] } });
});

it('counts conversations for what their user may add in a day', async ({ scene: { origin, ann, stores } }) => {
  // Long enough to pass the 10,000 expected below, yet short enough for the limit of 20,000 on a
  // request.
  const prompts = [message(`ideas for a fair ${'x'.repeat(19_000)}`)];
  const ask = () => postToStream(origin, ann.token, { conversationId: 'c1', prompts });
  await (await ask()).text();
  const [added] = stores.db.all<{ length: number }>('SELECT length FROM added_lengths WHERE user_id = ?', ann.userId);
  expect(added?.length).toBeGreaterThan(10_000);

  // Uses up the day's allowance, so the next prompt is refused before any answer starts.
  stores.db.run('UPDATE added_lengths SET length = 1e9');
  expect((await ask()).status).toBe(413);
});

it('refuses unsound prompts and reports, and stores a sound report', async ({ scene: { origin, ann, stores } }) => {
  const post = async (route: string, fields: object) =>
    (await callApi(origin, `ai/${route}`, { token: ann.token, body: { conversationId: 'c1', ...fields } })).status;

  // The first has no text, the second exceeds the limit once the rest of the request is counted,
  // and the third claims a role that clients may not use.
  for (const prompt of [message(' '), message('x'.repeat(20_000)), message('Hello', 'assistant')]) {
    expect(await post('conversations/stream', { prompts: [prompt] })).toBe(400);
  }
  expect(await post('feedback-reports', { feedbackCategories: ['BORING'] })).toBe(400);
  expect(await post('feedback-reports', { feedbackCategories: ['NO_RESPONSE'] })).toBe(200);
  // A single row also shows that the refused report stored nothing.
  expect(stores.db.all(`SELECT status, record ->> 'userId' AS userId FROM ai_feedback_reports`)).toEqual([
    { status: 'Open', userId: ann.userId },
  ]);
});

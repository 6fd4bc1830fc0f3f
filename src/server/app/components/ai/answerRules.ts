/*
 * Makes the assistant's answers from fixed patterns and word lists, without keeping any state. The
 * user's messages are folded in order into one subject, whose kind then fills its patterns with
 * the topic and the notes. Ideas found in earlier replies are dropped, so callers must pass the
 * conversation with those replies for nothing to repeat.
 */
import { upperFirst } from 'es-toolkit';
import {
  IDEA_SEPARATOR,
  type IdeaObject,
  IdeaType,
  parseStructuredTextIdeas,
} from '#common/ai/aiIdeaConversionUtils.ts';
import type { AIConversationMessage } from '#common/api/aiApi.ts';
import { truncate } from '#common/utils/stringUtil.ts';
import {
  ELEMENT_IDEA_PATTERNS,
  ELEMENT_TASK_PATTERNS,
  IDEA_PATTERNS,
  PALETTES,
  QUESTION_PATTERNS,
  TASK_PATTERNS,
} from './wordLists.ts';

const ANSWER_SIZE = 5;
const ELEMENTS_PER_ANSWER = 2;
const PHRASE_LENGTH = 60;

/** What the conversation is about so far. `notes` are the texts on the board, when one was sent. */
type Subject = { kind: Kind; topic: string; notes: string[] };
/**
 * A `followup` has to work as a request itself: its words must match its own `asks`, and its
 * closing "this" keeps the topic.
 */
type Kind = { asks: RegExp; followup: string; suggest(subject: Subject): IdeaObject[][] };

/**
 * Splitting and joining inserts the phrase as it is, whereas a replacement string would give `$&`
 * a special meaning. All phrases of the first pattern come before those of the second.
 */
const fill = (type: IdeaType, patterns: string[], phrases: string[]): IdeaObject[] =>
  patterns.flatMap((pattern) => phrases.map((phrase) => ({ type, text: pattern.split('%').join(phrase) })));

/**
 * The sort is stable and works on a copy, so matching palettes move to the front and otherwise
 * keep their order. For "herb garden" the first color is Pine.
 */
const suggestColors = (words: string): IdeaObject[] =>
  PALETTES.toSorted((a, b) => Number(b.mood.test(words)) - Number(a.mood.test(words)))
    .flatMap(({ colors }) => Object.entries(colors))
    .map(([text, hex]) => ({ type: IdeaType.COLOR, text, hex }));

// Each kind suggests two lists: what builds on single elements, and what is about the topic as a whole.
const IDEAS: Kind = {
  asks: /\b(?:ideas?|brainstorm)\b/i,
  followup: 'Brainstorm ideas around this',
  suggest: ({ topic, notes }) => [
    fill(IdeaType.IDEA, ELEMENT_IDEA_PATTERNS, notes),
    fill(IdeaType.IDEA, IDEA_PATTERNS, [topic]),
  ],
};

/**
 * The first match wins, so "color ideas" asks for colors. IDEAS stands last because its words
 * often accompany a more specific one.
 */
const KINDS: Kind[] = [
  {
    asks: /\b(?:colou?rs?|palettes?)\b/i,
    followup: 'Suggest a color palette for this',
    suggest: ({ topic, notes }) => [[], suggestColors([topic, ...notes].join(' '))],
  },
  {
    asks: /\b(?:tasks?|to-?dos?|steps|plan|checklist)\b/i,
    followup: 'List the tasks for this',
    suggest: ({ topic, notes }) => [
      fill(IdeaType.TASK, ELEMENT_TASK_PATTERNS, notes),
      fill(IdeaType.TASK, TASK_PATTERNS, [topic]),
    ],
  },
  {
    asks: /\bquestions?\b/i,
    followup: 'Ask me questions about this',
    suggest: ({ topic }) => [[], fill(IdeaType.IDEA, QUESTION_PATTERNS, [topic])],
  },
  IDEAS,
];

const NO_SUBJECT: Subject = { kind: IDEAS, topic: 'your project', notes: [] };
const NOTHING_LEFT = "I'm sorry, that is all I have on this. Try another topic.";
const REFERS_BACK = /^(?:this|these|that|it|them|more|(?:\w+ )?more like this)$/i;

/**
 * Closing marks go because the phrase lands inside a sentence: "A fair!" becomes "A fair".
 */
function toPhrase(text: string) {
  const phrase = text.replace(/\s+/g, ' ').trim();
  return phrase.length > PHRASE_LENGTH ? truncate(phrase, PHRASE_LENGTH) : phrase.replace(/[.!?]+$/, '');
}

/** A request reads "<what is wanted> for <topic>", or is a bare topic. What it leaves open stays as it was. */
function readRequest(subject: Subject, { content }: AIConversationMessage): Subject {
  const [request = '', ...boardParts] = content.split(IDEA_SEPARATOR);
  // The earliest of these words divides the request: "Ideas for a talk about bees" wants "Ideas"
  // and names "a talk about bees". Without one, the whole request is what is wanted.
  const [, wanted = request, named = ''] = request.match(/^(.*?)\b(?:for|about|around|on)\s(.+)/is) ?? [];
  const askedKind = KINDS.find(({ asks }) => asks.test(wanted));

  const [board, ...elements] = parseStructuredTextIdeas(boardParts.join(IDEA_SEPARATOR));
  // The first parsed part is the board and the others are its elements. A new board replaces the
  // old topic and notes.
  if (board) {
    const notes = elements.map(({ text }) => toPhrase(text)).filter(Boolean);
    return { kind: askedKind ?? IDEAS, topic: board.text ? `“${toPhrase(board.text)}”` : NO_SUBJECT.topic, notes };
  }

  const topic = toPhrase(askedKind && named ? named : request);
  // A lone word such as "palette" asks for a kind but names no topic, so the earlier topic and
  // notes stay.
  const namesOnlyKind = askedKind && !topic.includes(' ') && !named;
  if (!topic || namesOnlyKind || REFERS_BACK.test(topic)) return { ...subject, kind: askedKind ?? subject.kind };
  // A topic taken from the whole request is quoted, as it may not read as a noun. Notes of an
  // earlier board are dropped.
  return { kind: askedKind ?? IDEAS, topic: askedKind && named ? topic : `“${topic}”`, notes: [] };
}

/**
 * Later messages override earlier ones, and those hidden from the assistant do not count.
 */
const readSubject = (messages: AIConversationMessage[]) =>
  messages.filter(({ role, visibility }) => role === 'user' && visibility.assistant).reduce(readRequest, NO_SUBJECT);

export const suggestTitle = (prompts: AIConversationMessage[]) =>
  upperFirst(toPhrase(prompts.find(({ visibility }) => visibility.user)?.content ?? ''));

/** Ideas that the conversation has not had yet, and then the follow-ups. */
export function answer(messages: AIConversationMessage[]): IdeaObject[] {
  const subject = readSubject(messages);
  const given = messages.flatMap(({ role, content }) =>
    role === 'assistant' ? parseStructuredTextIdeas(content) : [],
  );
  // Texts are compared exactly, so a pattern without `%` appears once in a conversation even if
  // the topic changes.
  const givenTexts = new Set(given.map(({ text }) => text));

  const [ofElements = [], ofTopic = []] = subject.kind
    .suggest(subject)
    .map((ideas) => ideas.filter(({ text }) => !givenTexts.has(text)));
  // With four notes and a fresh topic, this gives two ideas on elements and three on the topic.
  const ideas = [...ofElements.slice(0, ELEMENTS_PER_ANSWER), ...ofTopic].slice(0, ANSWER_SIZE);
  if (ideas.length === 0) ideas.push({ type: IdeaType.OTHER, text: NOTHING_LEFT });

  const otherKinds = KINDS.filter((kind) => kind !== subject.kind);
  return [...ideas, ...otherKinds.map(({ followup }) => ({ type: IdeaType.FOLLOWUP, text: followup }))];
}

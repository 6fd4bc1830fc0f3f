/*
 * Runs the parser over well-formed blocks, loose prose, lists, code and a refusal, and compares
 * the whole list of ideas.
 */
import { expect, it } from 'vitest';
import { parseStructuredTextIdeas } from './aiIdeaConversionUtils.ts';

const idea = (text: string, type = 'idea') => ({ type, text });

// In `text: A prototype: small` the first colon ends the key, and `type:` does not open the line,
// so no second idea begins.
it.each([
  ['Type: idea\ntext: A\nType: task\ntext: B', [idea('A'), idea('B', 'task')]],
  ['###\ntype: color\nhex: #ff0000\ntext: Red\n###\n', [{ ...idea('Red', 'color'), hex: '#ff0000' }]],
  ['type: idea\ntext: Milk\nNotes: buy milk', [idea('Milk\n\nNotes: buy milk')]],
  ['type: idea\ntext: A prototype: small', [idea('A prototype: small')]],
  ['text: Ideas\n- one\n- two', [idea('Ideas\n- one\n- two')]],
  ['text: ```\na\n```\nb', [idea('```\na\n```\n\nb')]],
  ["I'm sorry, no.", [idea("I'm sorry, no.", 'other')]],
  ['Try a herb garden', [idea('Try a herb garden')]],
])('reads %j', (text, ideas) => {
  expect(parseStructuredTextIdeas(text)).toEqual(ideas);
});

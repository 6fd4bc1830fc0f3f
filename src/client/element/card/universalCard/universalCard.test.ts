import { expect, it } from 'vitest';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { attemptUniversalCardConversion } from './universalCardActions.ts';
import { findConversion } from './universalCardText.ts';

it.each([
  [' example.com/oak ', 'link'],
  ['see example.com', undefined],
  ['example.com\nexample.org', undefined],
  ['ann@example.com', undefined],
  ['192.168.0.1', 'link'],
  ['1.2.3', undefined],
  ['Node.js', undefined],
  ['#0a0', 'swatch'],
  ['rgb(1, 2, 3)', 'swatch'],
  ['decade', undefined],
  ['orange', undefined],
  ['[ ]', 'taskList'],
  ['[X]', undefined],
  ['', undefined],
])('takes %j for: %s', (text, kind) => {
  expect(findConversion(toText(text))?.kind).toBe(kind);
});

it('makes a ticked to-do that one undo takes back, but not of a note with synced copies', async () => {
  const location = onCanvas('board');
  const textContent = toText('[x]');
  const { dispatch, getState } = createBoardStore(
    { id: 'note', location, content: { textContent } },
    { id: 'synced', location, content: { textContent, hasClones: true } },
  );
  const findTask = () => getElements(getState()).find((element) => getElementType(element) === 'TASK');
  const getNote = () => getElements(getState()).get('note');

  expect(dispatch(attemptUniversalCardConversion('synced', ['taskList']))).toBe(false);
  expect(dispatch(attemptUniversalCardConversion('note', ['link', 'swatch']))).toBe(false);
  expect(dispatch(attemptUniversalCardConversion('note', ['taskList']))).toBe(true);
  await expect.poll(() => getContent(findTask())?.isComplete).toBe(true);
  expect(getElementType(getNote())).toBe('TASK_LIST');

  dispatch(undoAction());
  expect([getElementType(getNote()), getContent(getNote())?.textContent, findTask()]).toEqual([
    'CARD',
    textContent,
    undefined,
  ]);
});

it('keeps the address of a link as it was typed', async () => {
  const note = { id: 'note', location: onCanvas('board'), content: { textContent: toText('Example.com/oak ') } };
  const { dispatch, getState } = createBoardStore(note);
  dispatch(attemptUniversalCardConversion('note', ['link']));
  await Promise.resolve();
  expect(getContent(getElements(getState()).get('note'))?.url).toBe('Example.com/oak');
});

it.each([
  ['[]', 'TASK_LIST'],
  ['example.com', 'CARD'],
])('leaves the keys that were typed ahead of the editor after %j to whatever is edited then', async (text, type) => {
  const { dispatch, getState } = createBoardStore({
    id: 'note',
    location: onCanvas('board'),
    content: { textContent: toText(text) },
  });
  typingBufferSingleton.clear();
  typingBufferSingleton.addChar('Dig\nSow');
  dispatch(attemptUniversalCardConversion('note', ['link', 'taskList']));
  await Promise.resolve();
  const elements = getElements(getState());
  expect([getElementType(elements.get('note')), typingBufferSingleton.getChars()]).toEqual([type, 'Dig\nSow']);
});

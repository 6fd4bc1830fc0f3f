import { afterEach, expect, it } from 'vitest';
import { typingBufferSingleton } from './typingBufferSingleton.ts';

afterEach(() => typingBufferSingleton.clear());

function press(name: string) {
  const key = name.replace(/^\w+-/, '');
  if ([...key].length === 1) typingBufferSingleton.addChar(key);
  else typingBufferSingleton.addKey({ key, shiftKey: name.startsWith('Shift-'), ctrlKey: name.startsWith('Ctrl-') });
}

it.each([
  [['a', 'Enter', 'b'], 'a\nb'],
  [['b', 'Home', 'a', 'End', 'c'], 'abc'],
  [['a', 'Enter', 'c', 'Home', 'b', 'ArrowLeft', 'ArrowLeft', 'End', '!'], 'a!\nbc'],
  [['a', 'b', 'ArrowLeft', 'Backspace', 'Backspace', 'c', 'Delete', 'Delete'], 'c'],
  [['🌳', 'a', 'ArrowLeft', 'Backspace', 'Shift'], 'a'],
  [['b', 'Enter', 'c', 'Ctrl-Home', 'a', 'Ctrl-End', 'd'], 'ab\ncd'],
  [['a', 'Tab', 'Shift-Tab', 'b', 'Shift-Enter', 'c'], 'a\tb\nc'],
])('holds the text that the keys %j make', (keys, text) => {
  keys.forEach(press);
  expect(typingBufferSingleton.getChars()).toBe(text);
});

it('presses the keys again for as long as the same editor is there, and leaves the others to the next', async () => {
  typingBufferSingleton.addChar('ab\ncd');
  const pressed: string[] = [];
  const replay = typingBufferSingleton.replay(
    ({ key }) => pressed.push(key),
    () => !pressed.includes('Enter'),
  );
  // The editing that ends now goes on in the next editor.
  expect(typingBufferSingleton.takeLeftover()).toBe('');
  await replay;
  expect([pressed, typingBufferSingleton.takeLeftover()]).toEqual([['a', 'b', 'Enter'], 'cd']);
});

import type { Editor } from '@tiptap/core';
import { toPressedKeys } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { pressKey } from '../extensions/behaviours.ts';

/** Key by key; a line feed is Enter. */
export function typeText(editor: Editor, text: string) {
  for (const pressed of toPressedKeys(text)) pressKey(editor, pressed);
}

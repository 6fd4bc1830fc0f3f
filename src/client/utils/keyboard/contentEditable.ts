import { getTabbableElements } from '../dom/tabbableElements.ts';
import { isCharacter, type PressedKey } from './typingBufferSingleton.ts';

export function selectAll(element: HTMLElement | null | undefined) {
  if (!element) return;
  element.focus();
  window.getSelection()?.selectAllChildren(element);
}

export function placeCaretAtEnd(element: HTMLElement | null | undefined) {
  if (!element) return;
  element.focus();
  window.getSelection()?.collapse(element, element.childNodes.length);
}

export const clearSelection = () => window.getSelection()?.removeAllRanges();

export const insertNatively = (text: string) => void document.execCommand('insertText', false, text);

export const getIsSelectionCollapsed = () => window.getSelection()?.isCollapsed ?? true;

/** Where a key moves the caret, and how far: alone, with Control or Alt, and with an Apple keyboard's Command. */
type Move = [direction: string, unit: string, leapUnit: string, commandUnit?: string];

const CARET_MOVES: Record<string, Move | undefined> = {
  ArrowLeft: ['left', 'character', 'word', 'lineboundary'],
  ArrowRight: ['right', 'character', 'word', 'lineboundary'],
  ArrowUp: ['backward', 'line', 'paragraph', 'documentboundary'],
  ArrowDown: ['forward', 'line', 'paragraph', 'documentboundary'],
  Home: ['backward', 'lineboundary', 'documentboundary'],
  End: ['forward', 'lineboundary', 'documentboundary'],
};

const DELETIONS: Record<string, { command: string; towards: string } | undefined> = {
  Backspace: { command: 'delete', towards: 'ArrowLeft' },
  Delete: { command: 'forwardDelete', towards: 'ArrowRight' },
};

function moveCaret({ key, shiftKey, ctrlKey, altKey, metaKey }: PressedKey) {
  const [direction, unit, leapUnit, commandUnit] = CARET_MOVES[key] ?? [];
  const usedUnit = (metaKey && commandUnit) || (ctrlKey || altKey ? leapUnit : unit);
  if (direction) window.getSelection()?.modify(shiftKey ? 'extend' : 'move', direction, usedUnit);
}

function pressEnter(field: Element | null) {
  if (!(field instanceof HTMLInputElement)) return insertNatively('\n');
  const button = field.form?.querySelector<HTMLButtonElement>('button:default');
  if (button) button.click();
  else field.form?.requestSubmit();
}

function pressTab(field: Element | null, isBack = false) {
  const stops = getTabbableElements(field?.closest('form, [role="dialog"]'));
  stops[stops.indexOf(field as HTMLElement) + (isBack ? -1 : 1)]?.focus();
}

/** Does in the text that has the focus what the browser does for a pressed key. Scripts cannot press one. */
export function pressNatively(pressed: PressedKey) {
  const { key, shiftKey, ctrlKey, altKey, metaKey } = pressed;
  const isFar = ctrlKey || altKey || metaKey;
  if (key === 'Enter' && !isFar) pressEnter(document.activeElement);
  if (key === 'Tab') pressTab(document.activeElement, shiftKey);
  const deletion = DELETIONS[key];
  if (!deletion) return moveCaret(pressed);
  if (isFar && getIsSelectionCollapsed()) moveCaret({ ...pressed, key: deletion.towards, shiftKey: true });
  document.execCommand(deletion.command);
}

/** Presses a key from the typing buffer in the text that has the focus. */
export function pressAgain(pressed: PressedKey, insertText: (text: string) => void = insertNatively) {
  if (isCharacter(pressed)) return insertText(pressed.key);
  const event = new KeyboardEvent('keydown', { ...pressed, bubbles: true, cancelable: true });
  if (document.activeElement?.dispatchEvent(event)) pressNatively(pressed);
}

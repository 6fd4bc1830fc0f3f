import { type KeyboardEvent, type MouseEvent, type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { ElementText } from '#client/components/documentEditor/ElementText.tsx';
import type { StartCaret } from '#client/components/documentEditor/elementTextTypes.ts';
import { createLazyEditor } from '#client/components/documentEditor/lazyEditor.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { getClientPoint } from '#client/utils/dom/domEventUtil.ts';
import { matchesKeys, typesCharacter } from '#client/utils/keyboard/keyBindings.ts';
import { typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { useReadingZoom } from '#client/workspace/touchGestures/pageZoom.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { startsFromRight } from '#common/utils/textDirection.ts';
import { getTakenId } from '../../editing/currentlyEditingSelector.ts';
import { getCurrentElementFilterQuery } from '../../elementFilter/elementFilterSelector.ts';
import { useScrollToMatch } from '../../elementFilter/useScrollToMatch.ts';
import { saveDocumentText } from '../documentActions.ts';

const HEIGHT_PADDING_GRID_UNITS = 6;

const WHOLE_TEXT: StartCaret = { x: 0, y: Number.MAX_SAFE_INTEGER, markedFrom: 'start' };

const lazyDocumentEditor = createLazyEditor(async () => (await import('./DocumentLiveEditor.tsx')).DocumentLiveEditor);

type Props = {
  elementId: string;
  textContent: unknown;
  gridSize: number;
  isEditable: boolean;
  isEditing: boolean;
  startEditing: () => void;
  startCaret: RefObject<StartCaret | null>;
  onPress?: (point: Point) => void;
  /** Whether the text opens for reading, however short it is. */
  opensForReading?: boolean;
};

export function DocumentModalTiptapEditor({ elementId, gridSize, opensForReading, onPress, ...text }: Props) {
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  const searchQuery = useAppSelector(getCurrentElementFilterQuery);
  const scrollerRef = useRef<HTMLDivElement>(null);
  const textRef = useRef<HTMLDivElement>(null);

  // A short text opens with the caret at its end. A long one opens for reading, and the keys scroll it.
  const open = useEffectEvent((isEditable: boolean) => {
    const scroller = scrollerRef.current;
    if (!scroller || text.isEditing || opensForReading) return;
    const isShort = (textRef.current?.offsetHeight ?? 0) < scroller.clientHeight - HEIGHT_PADDING_GRID_UNITS * gridSize;
    // Whoever has lost the text in the middle of a sentence has not seen yet that it is free again.
    if (isEditable && isShort && getTakenId(getState()) !== elementId) text.startEditing();
    else scroller.focus();
    // Without the editor at hand, the second click on a word would mark it in the text that the editor replaces.
    if (isEditable) void lazyDocumentEditor.load();
  });
  useEffect(() => open(text.isEditable), [text.isEditable]);
  useScrollToMatch(scrollerRef, searchQuery);
  useReadingZoom();

  /** The first line in view, from its beginning. */
  const getReadingPoint = (scroller: Element): Point => ({
    x: startsFromRight(textRef.current?.textContent ?? '') ? Number.POSITIVE_INFINITY : 0,
    y: scroller.getBoundingClientRect().top + 2 * gridSize,
  });

  /**
   * Whoever types while reading writes at the end, as on the document's tile. Return leads to where one reads, and a blank
   * closes it. The browser's "Select All" would mark the board behind the text, too.
   */
  function handleKeyDown(event: KeyboardEvent) {
    const isText = event.key !== ' ' && typesCharacter(event.nativeEvent);
    const marksAll = ['command+a', 'ctrl+a'].some((keys) => matchesKeys(event.nativeEvent, keys));
    const isForText = marksAll || (text.isEditable && (isText || event.key === 'Enter'));
    if (!isForText || event.target !== event.currentTarget || text.isEditing) return;
    event.preventDefault();
    if (!text.isEditable) return window.getSelection()?.selectAllChildren(event.currentTarget);
    typingBufferSingleton.clear();
    if (isText) typingBufferSingleton.addKeys([{ key: event.key }]);
    else text.startCaret.current = marksAll ? WHOLE_TEXT : getReadingPoint(event.currentTarget);
    text.startEditing();
  }

  function handlePress(event: MouseEvent) {
    onPress?.(getClientPoint(event));
    // A press on the margins keeps the focus in the text: without it a phone's keyboard would go down.
    const editable = scrollerRef.current?.querySelector<HTMLElement>('[contenteditable="true"]');
    if (!editable || event.target === event.currentTarget || !(event.target as Element).contains(editable.parentNode))
      return;
    event.preventDefault();
    editable.focus({ preventScroll: true });
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hands the first key on to the text
    <div
      id="document-modal-content"
      className="content"
      ref={scrollerRef}
      data-scrollable
      data-takes-first-character={text.isEditable || undefined}
      tabIndex={-1}
      onKeyDown={handleKeyDown}
      onMouseDownCapture={handlePress}
    >
      <ElementText
        {...text}
        searchQuery={searchQuery}
        place={{ elementId, field: 'textContent' }}
        className="DocumentModalTiptapEditor clickable-links-on-edit"
        containerClassName="DocumentModalTiptapEditorContainer"
        placeholder={text.isEditable ? 'Start typing...' : undefined}
        editorRef={textRef}
        lazyEditor={lazyDocumentEditor}
        saveContent={(content, transactionId) => dispatch(saveDocumentText(elementId, content, transactionId))}
        isSingleSelected
        clickableLinksWhenEditable
      />
    </div>
  );
}

import type { Editor } from '@tiptap/core';
import { Selection, TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { clamp } from 'es-toolkit';
import { type RefObject, useLayoutEffect } from 'react';
import type { StartCaret } from '../elementTextTypes.ts';

/** A click beside a line counts for that line. Below the last one, and without a click, the caret goes to the end. */
function getStartSelection(view: EditorView, point: StartCaret | 'start' | null): Selection {
  const { doc, selection } = view.state;
  if (!point) return Selection.atEnd(doc);
  if (point === 'last') return Selection.near(selection.$head);
  if (point === 'start') return Selection.atStart(doc);
  const { left, right, top, bottom } = view.dom.getBoundingClientRect();
  const inside = { left: clamp(point.x, left + 1, right - 1), top: Math.max(point.y, top + 1) };
  const found = point.y <= bottom && view.posAtCoords(inside);
  const caret = found ? Selection.near(doc.resolve(found.pos)) : Selection.atEnd(doc);
  return point.markedFrom ? TextSelection.between(getStartSelection(view, point.markedFrom).$head, caret.$head) : caret;
}

/** The room around the text is outside the editor, so the browser would neither place the caret nor mark from there. */
function followPressAround(view: EditorView, press: MouseEvent) {
  const isAround = press.target !== view.dom && (press.target as Element).contains(view.dom);
  if (!isAround || press.button !== 0) return;
  const room = press.currentTarget as Element;
  const markTo = ({ clientX: x, clientY: y, target }: MouseEvent, isGoingOn: boolean) => {
    const { selection, tr } = view.state;
    const { $head } = getStartSelection(view, { x, y });
    const $anchor = isGoingOn ? selection.$anchor : $head;
    const marked = tr.setSelection(TextSelection.between($anchor, $head));
    // The text scrolls only for a mouse that has left it: under one that rests, line after line would be marked.
    view.dispatch(room.contains(target as Node) ? marked : marked.scrollIntoView());
  };

  markTo(press, press.shiftKey);
  window.addEventListener('mousemove', function follow(event) {
    if (event.buttons && !view.isDestroyed) markTo(event, true);
    else window.removeEventListener('mousemove', follow);
  });
}

/** The editor is editable and has the focus while its text is being edited. */
export function useTiptapEditorFocus(
  editor: Editor | undefined,
  isEditing: boolean,
  startCaret: RefObject<StartCaret | null>,
) {
  useLayoutEffect(() => {
    if (!editor || editor.isDestroyed) return;
    const { view } = editor;
    editor.setEditable(isEditing, false);

    if (isEditing) {
      const isGoingOn = startCaret.current === 'last';
      view.dispatch(view.state.tr.setSelection(getStartSelection(view, startCaret.current)));
      startCaret.current = null;
      // The caret is placed before the focus, or the browser begins at the start. For 20 ms after the focus the
      // framework takes a caret that stands there for the browser's, also one that Home has led there.
      const [from, to] = [view.state.selection.anchor, view.state.selection.head].map((at) => view.domAtPos(at));
      window.getSelection()?.setBaseAndExtent(from.node, from.offset, to.node, to.offset);
      // The focus command would wait for the next frame, and a key typed before that would be lost.
      view.focus();
      // Where the text was left may be far below the title.
      if (isGoingOn) view.dispatch(view.state.tr.scrollIntoView());

      const around = view.dom.closest<HTMLElement>('.TiptapEditorContainer');
      const handlePress = (event: MouseEvent) => followPressAround(view, event);
      around?.addEventListener('mousedown', handlePress);
      return () => around?.removeEventListener('mousedown', handlePress);
    } else {
      view.dom.blur();
      const selection = window.getSelection();
      if (view.dom.contains(selection?.anchorNode ?? null)) selection?.removeAllRanges();
    }
  }, [editor, isEditing, startCaret]);
}

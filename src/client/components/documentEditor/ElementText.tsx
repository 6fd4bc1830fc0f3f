import { type MouseEvent, type RefObject, useMemo, useRef, useState } from 'react';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { isRawContent } from '#common/documentEditor/getEditorType.ts';
import { toggleChecklistBlock, toggleTaskItem } from '#common/documentEditor/jsonContentEdits.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference } from '#common/maths/geometry/point.ts';
import { openLink } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { EditorSwitch } from './EditorSwitch.tsx';
import type { StartCaret, TextProps } from './elementTextTypes.ts';
import type { LazyEditor } from './lazyEditor.ts';
import { toSafeLinkUrl } from './linkUrls.ts';
import { StaticText } from './static/StaticText.tsx';
import { CHECKBOX_SELECTOR } from './textMarkup.ts';
import '../form/fields/Checkbox.scss';
import './ElementText.scss';

export type ElementTextProps = TextProps & {
  /** The text as the element holds it: node content, block content, a plain text or nothing. */
  textContent: unknown;
  isSingleSelected: boolean;
  /** Called for a click on the text of the only selected element. */
  startEditing?: (start: { editorFocusClientCoords: Point }) => void;
  /** Held by who also starts the editing from beside the text. */
  startCaret?: RefObject<StartCaret | null>;
  /** A plain click opens a link even while editing. */
  clickableLinksWhenEditable?: boolean;
  className: string;
  containerClassName?: string;
  lazyEditor: LazyEditor;
};

/** The point of the window at which a press met the text. It goes along when the text is scrolled. */
function getPlaceInText(event: MouseEvent): Point {
  const text = event.currentTarget;
  const { x, y } = difference(text.getBoundingClientRect(), getClientPoint(event));
  return {
    get x() {
      return x + text.getBoundingClientRect().x;
    },
    get y() {
      return y + text.getBoundingClientRect().y;
    },
  };
}

const hasModifier = (event: MouseEvent) => event.shiftKey || event.metaKey || event.ctrlKey;

/** A press around the text leaves it the focus. A text that has turned into its editor under the press is met there, too. */
function keepFocus(event: MouseEvent) {
  const { activeElement } = document;
  event.stopPropagation();
  if (event.target !== activeElement && (event.target as Element).contains(activeElement)) event.preventDefault();
}

/** An editor is made when editing starts, and stays, with its history, while its element is the only selected one. */
function useHasEditor(isEditing: boolean, isSingleSelected: boolean) {
  const [hadEditor, setHadEditor] = useState(isEditing);
  const hasEditor = isEditing || (hadEditor && isSingleSelected);
  if (hasEditor !== hadEditor) setHadEditor(hasEditor);
  return hasEditor;
}

/** The text of an element: plain markup as a rule, an editor with the same markup while it is worked on. */
export function ElementText(props: ElementTextProps) {
  const { isSingleSelected, startEditing, className, containerClassName, lazyEditor, ...text } = props;
  const { textContent, isEditable, editorRef, saveContent, searchQuery } = text;
  const isEditing = text.isEditing && isEditable;
  const hasEditor = useHasEditor(isEditing, isSingleSelected);
  const field = text.kind === 'caption' ? 'caption' : 'textContent';
  const content = useMemo(() => toTiptapContent(textContent, field), [textContent, field]);
  const ownStartCaret = useRef<StartCaret>(null);
  const { startCaret = ownStartCaret } = props;
  const pressed = useRef<Point>({ x: 0, y: 0 });
  const dispatch = useAppDispatch();

  /** A press that closes a popup may lead back into the text at once. */
  function notePress(event: MouseEvent) {
    const place = getPlaceInText(event);
    pressed.current = place;
    startCaret.current = place;
    setTimeout(() => {
      if (startCaret.current === place) startCaret.current = null;
    });
  }

  function followLink(event: MouseEvent, target: Element) {
    const link = target.closest('a');
    const url = toSafeLinkUrl(link?.getAttribute('href'));
    if (!url) return false;
    event.preventDefault();
    const isPlainClick = props.clickableLinksWhenEditable && window.getSelection()?.isCollapsed;
    const newTab = hasCommandModifier(event);
    if (isEditing && !newTab && !isPlainClick) return false;
    // With the focus on the link, the Return that edits the text would open the link again.
    if (event.detail > 0) link?.blur();
    dispatch(openLink(url, { newTab }));
    return true;
  }

  function tickBox(event: MouseEvent, target: Element) {
    const box = target.closest(CHECKBOX_SELECTOR);
    if (!box || !isEditable) return false;
    const index = [...event.currentTarget.querySelectorAll(CHECKBOX_SELECTOR)].indexOf(box);
    saveContent(isRawContent(textContent) ? toggleChecklistBlock(textContent, index) : toggleTaskItem(content, index));
    return true;
  }

  function handleClick(event: MouseEvent) {
    const target = event.target as Element;
    if (followLink(event, target) || tickBox(event, target)) {
      event.stopPropagation();
      return;
    }
    // The element answers who cannot write: it is selected to be reacted to, or asks a guest for an account.
    if (!isEditable) return;

    if (isEditing) {
      event.stopPropagation();
      // The click is kept for the editor, which may still be on its way.
      startCaret.current = getPlaceInText(event);
    } else if (startEditing && isSingleSelected && !hasModifier(event)) {
      event.stopPropagation();
      const place = getPlaceInText(event);
      // The editor, which takes the text's place, marks anew what the mouse has marked.
      startCaret.current = window.getSelection()?.isCollapsed
        ? place
        : Object.assign(place, { markedFrom: pressed.current });
      startEditing({ editorFocusClientCoords: getClientPoint(event) });
    }
  }

  // A title's placeholder says what the element is. Any other asks to write, which not everybody can.
  const placeholder = isEditable || text.kind === 'title' ? text.placeholder : undefined;
  const staticText = <StaticText content={content} placeholder={placeholder} query={searchQuery} ref={editorRef} />;

  return (
    // biome-ignore lint/a11y: the keyboard starts editing through the board's shortcuts
    <div
      className={classNames('TiptapEditorContainer', containerClassName)}
      onClick={handleClick}
      onPointerDownCapture={isEditing ? undefined : notePress}
      onMouseDown={isEditing ? keepFocus : undefined}
    >
      {/* A to-do takes its direction as a whole, with its box. */}
      <div className={className} dir={text.kind === 'task' ? undefined : 'auto'}>
        {hasEditor ? (
          <EditorSwitch
            {...text}
            isEditing={isEditing}
            content={content}
            startCaret={startCaret}
            lazyEditor={lazyEditor}
            fallback={staticText}
          />
        ) : (
          staticText
        )}
      </div>
    </div>
  );
}

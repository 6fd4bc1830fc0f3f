import { cloneElement, type KeyboardEvent, type MouseEvent, type ReactElement, useRef } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { HighlightedText } from '../HighlightedText.tsx';
import { EditableTitleSearchHighlight } from './EditableTitleSearchHighlight.tsx';
import { PlainTextEditor, type PlainTextEditorProps } from './PlainTextEditor.tsx';
import './ElementSimpleContentEditable.scss';

export type ElementSimpleContentEditableProps = Omit<PlainTextEditorProps, 'initialText'> & {
  children: string;
  className?: string;
  /** The text wraps. */
  multiline?: boolean;
  isEditing?: boolean;
  isEditable?: boolean;
  isSelected?: boolean;
  /** The click that selects the element does not start an edit yet. */
  selectFirst?: boolean;
  /** The second click of a double click starts no edit either: it opens the element. */
  opensOnDoubleClick?: boolean;
  wrapContent?: ReactElement | null;
  filterQuery?: string | null;
  cleanContent?: (text: string) => string;
  /** A start by keyboard has no position. */
  onStartEditing: (clientPosition?: Point) => void;
};

export function ElementSimpleContentEditable(props: ElementSimpleContentEditableProps) {
  const { children: text, className, multiline, isEditable, isSelected, selectFirst, wrapContent, filterQuery } = props;
  const { cleanContent = String, onStartEditing, onUpdate, onStopEditing, getEdit } = props;
  const isEditing = isEditable && props.isEditing;
  const isOffered = isEditable && !isEditing && (isSelected || !selectFirst);

  // An element may become selected between the press and its click.
  const wasOfferedAtPress = useRef(true);
  const shouldTakeFocus = useRef(false);

  function handleClick(event: MouseEvent<HTMLElement>) {
    const isSelecting = event.shiftKey || event.ctrlKey || event.metaKey || !wasOfferedAtPress.current;
    const isOpening = props.opensOnDoubleClick && event.detail > 1;
    // With the focus back on the title, Space would not open the element again.
    if (isOpening) event.currentTarget.blur();
    else if (!isSelecting) onStartEditing(getClientPoint(event));
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== 'F2') return;
    event.preventDefault();
    event.stopPropagation();
    onStartEditing();
  }

  function takeFocusAfterEdit(node: HTMLElement | null) {
    if (!node || !shouldTakeFocus.current) return;
    shouldTakeFocus.current = false;
    node.focus({ preventScroll: true });
  }

  const shownText = (
    <HighlightedText text={text} highlightText={filterQuery} HighlightComponent={EditableTitleSearchHighlight} />
  );

  return (
    <div
      className={classNames('ElementSimpleContentEditable', className, { multiline, editing: isEditing })}
      onPointerDownCapture={() => {
        wasOfferedAtPress.current = !!isOffered;
      }}
    >
      {isEditing ? (
        <PlainTextEditor
          {...props}
          initialText={text}
          onUpdate={(edited) => onUpdate(cleanContent(edited))}
          getEdit={(edited) => getEdit?.(cleanContent(edited))}
          onStopEditing={(options) => {
            // A selected element needs no focus here: the selection already shows where the keyboard works.
            shouldTakeFocus.current = options.keepSelection && !isSelected;
            onStopEditing(options);
          }}
        />
      ) : (
        <div
          ref={takeFocusAfterEdit}
          className="text"
          {...(isOffered && { role: 'button', tabIndex: 0, onClick: handleClick, onKeyDown: handleKeyDown })}
        >
          {wrapContent ? cloneElement(wrapContent, undefined, shownText) : shownText}
        </div>
      )}
    </div>
  );
}

import { type ReactNode, type Ref, useState } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { classNames } from '../../utils/classNames.ts';
import { cardContainerStyle, getIsEditorOverThreshold } from './cardSizeUtil.ts';
import { useContentHeight } from './useContentHeight.ts';
import './ResizableCardEditorContainer.scss';

type Props = {
  element: ImQVElement;
  gridSize: number;
  isEditingText?: boolean;
  transparent?: boolean;
  /** The height in pixels, while the note is being resized. */
  tempContainerHeight?: number;
  /** Draws the text, and gives its node to the reference when there is one. */
  renderText: (editorRef?: Ref<HTMLDivElement>) => ReactNode;
};

/** Holds a note's text within the note's height, and fades out what is cut off. */
export function ResizableCardEditorContainer(props: Props) {
  const style = cardContainerStyle(props);
  const heightLimit = style?.height ?? style?.maxHeight;
  const isLimited = heightLimit !== undefined;

  // Most notes grow with their text: they hold no reference and observe nothing.
  const [textNode, setTextNode] = useState<HTMLElement | null>(null);
  const textHeight = useContentHeight(isLimited ? textNode : null);
  const isCutOff = isLimited && textHeight > 0 && getIsEditorOverThreshold(heightLimit, textHeight, props.gridSize);

  return (
    <div className={classNames('ResizableCardEditorContainer', { limited: isLimited })} style={style}>
      <div className="card-editor-container-contents">
        {props.renderText(isLimited ? setTextNode : undefined)}
        {isLimited && <div className={classNames('CardOverflowOverlay', { show: isCutOff && !props.transparent })} />}
      </div>
    </div>
  );
}

import type { ReactNode } from 'react';
import {
  getColor,
  getIcon,
  getImage,
  getSecondaryColor,
  getTitle,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { getAttachmentPreviewUri } from '../../components/images/attachmentUtils.ts';
import { useAttachment } from '../attachments/useAttachment.ts';
import { BoardEmptyContentsTag } from './BoardEmptyContentsTag.tsx';
import { BoardFrame, type BoardFrameProps, getBoardIconSize } from './BoardFrame.tsx';
import { BoardIconView } from './boardIcon/BoardIconView.tsx';
import { BoardImage } from './boardIcon/BoardImage.tsx';
import { BoardShortcutIcon } from './boardIcon/BoardShortcutIcon.tsx';
import { BoardStatus } from './boardIcon/BoardStatus.tsx';

type BoardProps = BoardFrameProps & {
  /** The title in place of the read-only one. */
  titleElement?: ReactNode;
  /** The tag that stands on the icon. */
  tagElement?: ReactNode;
};

/** A board, or an alias given as its rendered record. */
export function Board({ titleElement, tagElement, ...props }: BoardProps) {
  const { element, elementId, gridSize } = props;
  const upload = useAttachment(elementId);
  const size = getBoardIconSize(props);
  const hasImage = Boolean(getImage(element) || getAttachmentPreviewUri(upload.attachment));

  const icon = (
    <BoardIconView
      icon={hasImage ? null : getIcon(element)}
      color={getColor(element)}
      secondaryColor={getSecondaryColor(element)}
      size={size}
      className={props.isSelected ? 'color-target' : undefined}
    >
      {hasImage && <BoardImage {...upload} element={element} size={size} gridSize={gridSize} />}
      {isAlias(element) && <BoardShortcutIcon size={size} />}
      <BoardStatus element={element} size={size} />
      {tagElement}
    </BoardIconView>
  );

  return (
    <BoardFrame
      {...props}
      iconElement={icon}
      titleElement={titleElement ?? getTitle(element)}
      secondaryElement={<BoardEmptyContentsTag element={element} />}
    />
  );
}

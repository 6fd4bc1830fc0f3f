import type { ReactNode } from 'react';
import { BoardIconView } from '#client/element/board/boardIcon/BoardIconView.tsx';
import { RootBoardType } from '#common/boards/boardConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getColor, getIcon, getRootBoardType, getSecondaryColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTemplateCollectionBoard } from '#common/templates/templateUtil.ts';
import { Icon } from '../../icons/Icon.tsx';
import { QuorvineLogo } from '../../icons/QuorvineLogo.tsx';
import './ListItemBoardIcon.scss';

const LOGO_MARK_RATIO = 13 / 32;

type ListItemBoardIconProps = {
  element: MaybeElement;
  gridSize: number;
  /** In grid units. */
  size?: number;
  isSelected?: boolean;
  /** Marks that stand on the tile. */
  children?: ReactNode;
};

export function ListItemBoardIcon({ element, gridSize, size = 5, ...props }: ListItemBoardIconProps) {
  const sizePx = gridSize * size;

  function getPicture() {
    if (getRootBoardType(element) === RootBoardType.WORKSPACE) {
      const logoSize = Math.round(sizePx * LOGO_MARK_RATIO);
      return <QuorvineLogo size={sizePx} logoSize={logoSize} strokeWidth={2} animate={false} />;
    }
    if (isTemplateCollectionBoard(element)) return <Icon name="old-notification-template" />;
    return (
      <BoardIconView
        {...props}
        icon={getIcon(element)}
        color={getColor(element)}
        secondaryColor={getSecondaryColor(element)}
        size={size}
      />
    );
  }

  return (
    <div className="ListItemBoardIcon" style={{ width: sizePx }}>
      {getPicture()}
    </div>
  );
}

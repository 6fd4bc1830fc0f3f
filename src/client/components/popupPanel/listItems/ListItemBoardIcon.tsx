import type { ReactNode } from 'react';
import { RootBoardType } from '#common/boards/boardConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getColor, getIcon, getRootBoardType, getSecondaryColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { BoardIconView } from '../../../element/board/boardIcon/BoardIconView.tsx';
import { QuorvineLogo } from '../../icons/QuorvineLogo.tsx';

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
  return (
    <div className="ListItemBoardIcon">
      {getRootBoardType(element) === RootBoardType.WORKSPACE ? (
        <QuorvineLogo size={sizePx} logoSize={Math.round(sizePx * LOGO_MARK_RATIO)} strokeWidth={2} animate={false} />
      ) : (
        <BoardIconView
          {...props}
          icon={getIcon(element)}
          color={getColor(element)}
          secondaryColor={getSecondaryColor(element)}
          size={size}
        />
      )}
    </div>
  );
}

import type { MouseEventHandler, ReactNode } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { classNames } from '../../../utils/classNames.ts';
import { RouteLink } from '../../buttons/RouteLink.tsx';
import './BoardListItem.scss';

type BoardListItemProps = {
  board?: MaybeElement;
  figure?: ReactNode;
  active?: boolean;
  linkUrl?: string;
  onClick?: MouseEventHandler;
  className?: string;
  children?: ReactNode;
};

export function BoardListItem({ board, figure, active, linkUrl, onClick, className, children }: BoardListItemProps) {
  if (!board) return <div className="BoardListItemLoading" />;
  return (
    <RouteLink
      className={classNames('BoardListItem', className, { active })}
      to={linkUrl ?? `/${getElementId(board)}`}
      tabIndex={-1}
      onClick={onClick}
    >
      <div className="figure">{figure}</div>
      <div className="body">{children}</div>
    </RouteLink>
  );
}

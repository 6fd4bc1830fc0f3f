import type { ReactNode } from 'react';
import type { LinkProps } from '#client/routing/Link.tsx';
import { classNames } from '#client/utils/classNames.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { RouteLink } from '../../buttons/RouteLink.tsx';
import './BoardListItem.scss';

type BoardListItemProps = Omit<LinkProps, 'to'> & {
  board?: MaybeElement;
  figure?: ReactNode;
  active?: boolean;
  linkUrl?: string;
};

export function BoardListItem(props: BoardListItemProps) {
  const { board, figure, active, linkUrl, className, children, ...linkProps } = props;
  if (!board) return <div className="BoardListItemLoading" />;
  return (
    <RouteLink
      {...linkProps}
      className={classNames('BoardListItem', className, { active })}
      to={linkUrl ?? `/${getElementId(board)}`}
      tabIndex={-1}
    >
      <div className="figure">{figure}</div>
      <div className="body">{children}</div>
    </RouteLink>
  );
}

import type { MouseEventHandler } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { AnchorButton } from '../buttons/AnchorButton.tsx';
import { RouteLink } from '../buttons/RouteLink.tsx';
import './ModalActionsList.scss';

export type ModalLinkAction = {
  text: string;
  func?: MouseEventHandler;
  to?: string;
  keepParams?: boolean;
  href?: string;
};

type ModalActionsListProps = {
  actions?: readonly ModalLinkAction[];
  location?: { search: string };
  className?: string;
};

export const ModalActionsList = ({ actions = [], location, className }: ModalActionsListProps) => (
  <ul className={classNames('ModalActionsList', className)}>
    {actions.map(({ text, func, to, keepParams, href }) => (
      <li key={text}>
        {to ? (
          <RouteLink to={to} keepParams={keepParams} location={location}>
            {text}
          </RouteLink>
        ) : (
          <AnchorButton href={href} onClickFn={func}>
            {text}
          </AnchorButton>
        )}
      </li>
    ))}
  </ul>
);

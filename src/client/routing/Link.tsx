import { parsePath } from 'history';
import type { ComponentProps, MouseEvent } from 'react';
import { history } from '../store/history.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { push, replace } from './routingActions.ts';
import { getLocationPathname } from './routingSelector.ts';

export type LinkProps = Omit<ComponentProps<'a'>, 'href'> & {
  /** A path of the application, with its query. */
  to: string;
  replaceUrl?: boolean;
  /** Added while the location is the link's path or lies below it. */
  activeClassName?: string;
  /** Paths below the link's do not make it active. */
  exact?: boolean;
};

function isAtPath(pathname: string, to: string, exact?: boolean) {
  const path = parsePath(to).pathname;
  return pathname === path || (!exact && pathname.startsWith(`${path}/`));
}

const isPlainClick = (event: MouseEvent) =>
  event.button === 0 && !(event.metaKey || event.ctrlKey || event.shiftKey || event.altKey);

export function Link({ to, replaceUrl, activeClassName, exact, className, onClick, ...anchorProps }: LinkProps) {
  const dispatch = useAppDispatch();
  const isActive = useAppSelector((state) => !!activeClassName && isAtPath(getLocationPathname(state), to, exact));

  function handleClick(event: MouseEvent<HTMLAnchorElement>) {
    onClick?.(event);
    if (event.defaultPrevented || anchorProps.target || !isPlainClick(event)) return;
    event.preventDefault();
    dispatch(replaceUrl ? replace(to) : push(to));
  }

  return (
    <a
      aria-current={isActive ? 'page' : undefined}
      {...anchorProps}
      className={[className, isActive && activeClassName].filter(Boolean).join(' ') || undefined}
      href={history.createHref(to)}
      onClick={handleClick}
    />
  );
}

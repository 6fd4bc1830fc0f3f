/*
 * Renders an anchor that acts as a link when its address passes the check, as a button when it has
 * only a click handler, and as neither when disabled.
 */
import type { ComponentProps, KeyboardEvent, MouseEventHandler } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { toSafeHref } from './safeHref.ts';
import './Button.scss';

export type AnchorButtonProps = ComponentProps<'a'> & {
  disabled?: boolean;
  onClickFn?: MouseEventHandler<HTMLAnchorElement>;
};

/**
 * An anchor without an address ignores keys, so Enter and Space are turned into a click;
 * preventDefault also stops Space from scrolling the page.
 */
function clickByKey(event: KeyboardEvent<HTMLAnchorElement>) {
  if (event.key !== 'Enter' && event.key !== ' ') return;
  event.preventDefault();
  event.currentTarget.click();
}

// Anchors without an address are out of the keyboard's reach, unless they act as buttons.
const ACT_AS_BUTTON = { role: 'button', tabIndex: 0, onKeyDown: clickByKey };

export function AnchorButton({ className, href, disabled, onClickFn, onClick, ...props }: AnchorButtonProps) {
  const handleClick = onClickFn ?? onClick;
  const safeHref = toSafeHref(href);
  // The key handler is left out when there is an address, since the browser follows a link on
  // Enter itself.
  const behaviour = disabled
    ? { 'aria-disabled': true }
    : { href: safeHref, onClick: handleClick, ...(!safeHref && handleClick && ACT_AS_BUTTON) };

  return (
    <a
      rel={props.target && 'noopener noreferrer'}
      {...behaviour}
      {...props}
      className={classNames('AnchorButton Button', className)}
    />
  );
}

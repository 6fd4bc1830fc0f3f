/*
 * The common frame of the error fallbacks, announced to screen readers as an alert, and the
 * refresh link that they place in their sentences.
 */
import type { MouseEvent, ReactNode } from 'react';
import { refreshPageAndClearLocalCache } from '../../routing/refreshPageAndClearLocalCache.ts';
import { classNames } from '../../utils/classNames.ts';
import { LinkButton } from '../buttons/LinkButton.tsx';
import './ErrorRenderer.scss';

// A click in the fallback must not select or open the broken thing around it.
const KEEP_CLICKS_INSIDE = {
  onClick: (event: MouseEvent) => event.stopPropagation(),
  // A double click still bubbles, but arrives with `defaultPrevented` set for outer handlers to
  // check.
  onDoubleClick: (event: MouseEvent) => event.preventDefault(),
};

export const ErrorRendererFrame = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={classNames('ErrorRenderer', className)} role="alert" {...KEEP_CLICKS_INSIDE}>
    {children}
  </div>
);

/**
 * The label is part of a sentence, so the text around it has to lead into it, as "First try" does.
 */
export const RefreshPageLink = () => (
  <LinkButton onClickFn={refreshPageAndClearLocalCache}>refreshing the page</LinkButton>
);

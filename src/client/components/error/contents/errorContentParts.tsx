import { useEffect, useEffectEvent } from 'react';
import { manuallyReportError } from '#client/analytics/errorReporting.ts';
import { CONTACT_SUPPORT_LINK } from '#client/analytics/supportChat/contactSupportLink.ts';
import { navigateToLogin } from '#client/routing/navigationActions.ts';
import { refreshPageAndClearLocalCache } from '#client/routing/refreshPageAndClearLocalCache.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { ModalActionsList, type ModalLinkAction } from '../../modal/ModalActionsList.tsx';
import type { ErrorNoticeData } from '../errorModalActions.ts';

export type ErrorContentProps = ErrorNoticeData & { close?: () => void };

export const BOARD_IS_FULL = 'This board is full. Delete something or move it to another board to make room.';

export const TRY_AGAIN: ModalLinkAction = { text: 'Try again', func: refreshPageAndClearLocalCache };

export const ErrorActions = ({ actions }: { actions: ModalLinkAction[] }) => (
  <ModalActionsList className="as-buttons" actions={actions} />
);

/** A guest is offered to log in, anybody else `forUser`. */
export function AccountActions({ first, forUser }: { first?: ModalLinkAction; forUser?: ModalLinkAction }) {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const action = isGuest ? { text: 'Log in', func: () => dispatch(navigateToLogin()) } : forUser;
  return action && <ErrorActions actions={first ? [first, action] : [action]} />;
}

export const SupportSection = () => (
  <div className="section">
    Need help? <a {...CONTACT_SUPPORT_LINK}>Contact support</a>
  </div>
);

export const ErrorCode = ({ code }: { code: unknown }) => (
  <p className="info">
    Error code: <b>{String(code || 'UNKNOWN_ERROR')}</b>
  </p>
);

export function useWhenFirstShown(effect: () => void) {
  const run = useEffectEvent(effect);
  useEffect(() => {
    run();
  }, []);
}

export function useReportWhenShown(error: unknown) {
  useWhenFirstShown(() => manuallyReportError({ error, sensitive: false }));
}

import { useAppSelector } from '../../store/storeHooks.ts';
import { isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { RouteModalRoot, type RouteModalRootProps } from './RouteModalRoot.tsx';

export const RouteModalRootAuthenticated = (props: RouteModalRootProps) =>
  useAppSelector(isCurrentUserAvailable) ? <RouteModalRoot {...props} /> : null;

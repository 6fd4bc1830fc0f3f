import { authRoutes } from './components/auth/authRoutes.ts';
import { boardRoutes } from './components/boards/boardRoutes.ts';
import { cloneRoutes } from './components/clones/cloneRoutes.ts';
import { duplicationRoutes } from './components/duplication/duplicationRoutes.ts';
import { notificationRoutes } from './components/notifications/notificationRoutes.ts';
import { permissionRoutes } from './components/permissions/permissionRoutes.ts';
import { presenceRoutes } from './components/presence/presenceRoutes.ts';
import { userRoutes } from './components/users/userRoutes.ts';
import { versionRoutes } from './components/versions/versionRoutes.ts';
import type { Route } from './http/route.ts';

/** Everything under `/api/`. */
export const ROUTES: readonly Route[] = [
  ...authRoutes,
  ...boardRoutes,
  ...cloneRoutes,
  ...duplicationRoutes,
  ...notificationRoutes,
  ...permissionRoutes,
  ...presenceRoutes,
  ...userRoutes,
  ...versionRoutes,
];

import { attachmentRoutes } from './components/attachments/attachmentRoutes.ts';
import { authRoutes } from './components/auth/authRoutes.ts';
import { passwordRoutes } from './components/auth/passwordRoutes.ts';
import { socialRoutes } from './components/auth/socialRoutes.ts';
import { verificationRoutes } from './components/auth/verification.ts';
import { boardRoutes } from './components/boards/boardRoutes.ts';
import { cloneRoutes } from './components/clones/cloneRoutes.ts';
import { duplicationRoutes } from './components/duplication/duplicationRoutes.ts';
import { iconRoutes } from './components/icons/iconRoutes.ts';
import { invitationRoutes } from './components/invitations/invitationRoutes.ts';
import { notificationRoutes } from './components/notifications/notificationRoutes.ts';
import { permissionRoutes } from './components/permissions/permissionRoutes.ts';
import { presenceRoutes } from './components/presence/presenceRoutes.ts';
import { userRoutes } from './components/users/userRoutes.ts';
import { versionRoutes } from './components/versions/versionRoutes.ts';
import type { Route } from './http/route.ts';

/** Everything under `/api/`. */
export const ROUTES: readonly Route[] = [
  ...attachmentRoutes,
  ...authRoutes,
  ...boardRoutes,
  ...cloneRoutes,
  ...duplicationRoutes,
  ...iconRoutes,
  ...invitationRoutes,
  ...notificationRoutes,
  ...passwordRoutes,
  ...permissionRoutes,
  ...presenceRoutes,
  ...socialRoutes,
  ...userRoutes,
  ...verificationRoutes,
  ...versionRoutes,
];

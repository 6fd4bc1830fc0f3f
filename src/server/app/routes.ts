import { accountRoutes } from './components/account/accountRoutes.ts';
import { unsubscribeRoutes } from './components/account/unsubscribeRoutes.ts';
import { addressRuleRoutes } from './components/admin/addressRules.ts';
import { adminContentRoutes } from './components/admin/adminContentRoutes.ts';
import { adminUserRoutes } from './components/admin/adminUserRoutes.ts';
import { campaignRoutes } from './components/admin/campaignRoutes.ts';
import { digestRoutes } from './components/admin/digestRoutes.ts';
import { feedbackReviewRoutes } from './components/admin/feedbackReviewRoutes.ts';
import { reportReviewRoutes } from './components/admin/reportReviewRoutes.ts';
import { versionRuleRoutes } from './components/admin/versionRules.ts';
import { aiRoutes } from './components/ai/aiRoutes.ts';
import { attachmentRoutes } from './components/attachments/attachmentRoutes.ts';
import { authRoutes } from './components/auth/authRoutes.ts';
import { passwordRoutes } from './components/auth/passwordRoutes.ts';
import { socialRoutes } from './components/auth/socialRoutes.ts';
import { verificationRoutes } from './components/auth/verification.ts';
import { boardRoutes } from './components/boards/boardRoutes.ts';
import { cloneRoutes } from './components/clones/cloneRoutes.ts';
import { cmsRoutes } from './components/cms/cmsRoutes.ts';
import { commentRoutes } from './components/comments/commentRoutes.ts';
import { contentReportRoutes } from './components/contentReports/contentReportRoutes.ts';
import { duplicationRoutes } from './components/duplication/duplicationRoutes.ts';
import { experimentRoutes } from './components/experiments/experimentRoutes.ts';
import { iconRoutes } from './components/icons/iconRoutes.ts';
import { imageSearchRoutes } from './components/images/imageSearchRoutes.ts';
import { invitationRoutes } from './components/invitations/invitationRoutes.ts';
import { safeMediaRoutes } from './components/media/imageRoutes.ts';
import { notificationRoutes } from './components/notifications/notificationRoutes.ts';
import { permissionRoutes } from './components/permissions/permissionRoutes.ts';
import { presenceRoutes } from './components/presence/presenceRoutes.ts';
import { searchRoutes } from './components/search/searchRoutes.ts';
import { boardViewRoutes } from './components/sharing/boardViews.ts';
import { editorRoutes } from './components/sharing/editorRoutes.ts';
import { publishRoutes } from './components/sharing/publishRoutes.ts';
import { templateRoutes } from './components/templates/templateRoutes.ts';
import { trashRoutes } from './components/trash/trashRoutes.ts';
import { userRoutes } from './components/users/userRoutes.ts';
import { versionRoutes } from './components/versions/versionRoutes.ts';
import type { Route } from './http/route.ts';

/** Everything under `/api/`. */
export const ROUTES: readonly Route[] = [
  ...accountRoutes,
  ...aiRoutes,
  ...addressRuleRoutes,
  ...adminContentRoutes,
  ...adminUserRoutes,
  ...attachmentRoutes,
  ...authRoutes,
  ...boardRoutes,
  ...boardViewRoutes,
  ...campaignRoutes,
  ...cloneRoutes,
  ...cmsRoutes,
  ...commentRoutes,
  ...contentReportRoutes,
  ...digestRoutes,
  ...duplicationRoutes,
  ...editorRoutes,
  ...experimentRoutes,
  ...feedbackReviewRoutes,
  ...iconRoutes,
  ...imageSearchRoutes,
  ...invitationRoutes,
  ...notificationRoutes,
  ...passwordRoutes,
  ...permissionRoutes,
  ...presenceRoutes,
  ...publishRoutes,
  ...reportReviewRoutes,
  ...safeMediaRoutes,
  ...searchRoutes,
  ...socialRoutes,
  ...templateRoutes,
  ...trashRoutes,
  ...unsubscribeRoutes,
  ...userRoutes,
  ...verificationRoutes,
  ...versionRoutes,
  ...versionRuleRoutes,
];

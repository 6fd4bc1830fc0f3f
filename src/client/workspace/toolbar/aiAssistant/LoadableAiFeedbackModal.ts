import { lazyView } from '#client/routing/lazyView.tsx';

export const LoadableAiFeedbackModal = lazyView(
  () => import('./AiAssistantReportFeedbackModal.tsx'),
  'AiAssistantReportFeedbackModal',
);

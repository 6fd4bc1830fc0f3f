import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableAiFeedbackModal = lazyView(
  () => import('./AiAssistantReportFeedbackModal.tsx'),
  'AiAssistantReportFeedbackModal',
);

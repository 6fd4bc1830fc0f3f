import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableAiFeedbackModal = lazyView<object>(
  async () => (await import('./AiAssistantReportFeedbackModal.tsx')).AiAssistantReportFeedbackModal,
);

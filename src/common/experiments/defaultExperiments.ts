import type { ExperimentId, ExperimentRecord } from './experimentsConstants.ts';

export const DEFAULT_EXPERIMENTS: readonly (ExperimentRecord & { _id: ExperimentId })[] = [
  { _id: 'disableInviteLimit', title: 'User flag: disable invite limit' },
  { _id: 'disableAutoShiftLimit', title: 'User flag: disable auto shift limit' },
  { _id: 'bypassRecaptchaChecks', title: 'User flag: bypass the bot check' },
  { _id: 'publicTemplateCreation', title: 'User flag: allow public template creation', staffEnabled: true },
  { _id: 'renderSecureImagesThroughProxy', title: 'Image security: render via proxy' },
  { _id: 'renderSecureImagesThroughCF', title: 'Image security: render via CloudFront' },
  { _id: 'templateOnboardingV2', title: 'Testing: New template onboarding' },
  { _id: 'aiAssistant', title: 'Testing: AI Assistant popup' },
  { _id: 'graphDb', title: 'Use graph DB for traversals' },
  { _id: 'graphDbAppInit', title: 'Use graph DB for app init' },
  { _id: 'disableQQInvites', title: 'User flag: Disable QQ invites' },
  { _id: 'documentDiffSyncing', title: 'Document content diff syncing' },
  { _id: 'boardSearch', title: 'Use board search' },
  { _id: 'clientLocalCache', title: 'Use browser cache for instant app loading' },
  { _id: 'androidHybridBoardList', title: 'Android: Use web view to display the board list' },
  { _id: 'iosCanvas', title: 'iPhone: Use Canvas view on the "Your Boards" tab' },
  { _id: 'clientPersistence', title: 'Use IndexedDB to cache elements' },
  { _id: 'tiptapConversion', title: 'Draw block-format cards with node-format preview content' },
  { _id: 'favouritesSidebarPrototype', title: 'Favourites Sidebar prototype' },
];

export const isBuiltInExperiment = (id: string) => DEFAULT_EXPERIMENTS.some(({ _id }) => _id === id);

export const ExperimentId = {
  disableInviteLimit: 'disableInviteLimit',
  disableAutoShiftLimit: 'disableAutoShiftLimit',
  bypassRecaptchaChecks: 'bypassRecaptchaChecks',
  publicTemplateCreation: 'publicTemplateCreation',
  renderSecureImagesThroughProxy: 'renderSecureImagesThroughProxy',
  renderSecureImagesThroughCF: 'renderSecureImagesThroughCF',
  templateOnboardingV2: 'templateOnboardingV2',
  documentDiffSyncing: 'documentDiffSyncing',
  aiAssistant: 'aiAssistant',
  graphDb: 'graphDb',
  graphDbAppInit: 'graphDbAppInit',
  disableQQInvites: 'disableQQInvites',
  boardSearch: 'boardSearch',
  customTemplatesGraphMigration: 'customTemplatesGraphMigration',
  clientLocalCache: 'clientLocalCache',
  androidHybridBoardList: 'androidHybridBoardList',
  iosCanvas: 'iosCanvas',
  graphDbSynced: 'graphDbSynced',
  boardSearchIndexComplete: 'boardSearchIndexComplete',
  clientPersistence: 'clientPersistence',
  tiptapConversion: 'tiptapConversion',
  favouritesSidebarPrototype: 'favouritesSidebarPrototype',
} as const;
export type ExperimentId = keyof typeof ExperimentId;

/** An absent flag counts as false. */
export type ExperimentRecord = {
  _id: string;
  title: string;
  /** Whether the experiment is off for everybody, whatever their own flag says. */
  archived?: boolean;
  globalEnabled?: boolean;
  staffEnabled?: boolean;
  userGroupEnabled?: boolean;
  /** The first group of the range. Both ends belong to it. */
  userGroupMin?: number;
  userGroupMax?: number;
};

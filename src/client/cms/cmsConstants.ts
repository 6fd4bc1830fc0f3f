export const CmsEntityId = {
  TEMPLATES: 'templates',
  RELEASES: 'releases',
  AI_ASSISTANT_SHORTCUTS: 'ai-assistant-shortcuts',
  EMOJI: 'emoji',
} as const;

/** Kept as plain data: they are large, and only ever read. */
export const RAW_DATA_ENTITIES: readonly string[] = [CmsEntityId.EMOJI, CmsEntityId.AI_ASSISTANT_SHORTCUTS];

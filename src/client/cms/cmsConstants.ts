export const CmsEntityId = {
  TEMPLATES: 'templates',
  RELEASES: 'releases',
  AI_ASSISTANT_SHORTCUTS: 'ai-assistant-shortcuts',
  EMOJI: 'emoji',
  SEGMENTS: 'segments',
  MOST_RELEVENT_SEGMENT: 'segments/most-relevent',
} as const;

/** These entities are kept as plain data: they are only ever read, and some are large. */
export const RAW_DATA_ENTITIES: readonly string[] = [
  CmsEntityId.EMOJI,
  CmsEntityId.AI_ASSISTANT_SHORTCUTS,
  CmsEntityId.SEGMENTS,
  CmsEntityId.MOST_RELEVENT_SEGMENT,
];

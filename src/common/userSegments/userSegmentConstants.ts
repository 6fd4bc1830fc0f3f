/** The only entry of `segments` after the questions were skipped. */
export const USER_SEGMENT_CONTEXT_SKIPPED_ID = 'skipped';

/** The `userSegment` of somebody who has picked none of the listed skills. */
export const USER_SEGMENT_GENERIC_ID = 'generic';

export const USER_SEGMENT_OTHER_CONTEXT_ID = 'other';

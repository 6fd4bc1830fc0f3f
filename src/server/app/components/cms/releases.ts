import type { Release } from '#common/api/cmsApi.ts';

export const RELEASE_NOTES_TOPIC = 'release-notes';

/** Newest first. The desktop window and the web page are one build, so they share their notes. */
export const RELEASES: readonly Release[] = [
  {
    _id: 'release-3.18.7',
    version: '3.18.7',
    date: '2026-12-26',
    title: 'Tables, drawings and comments',
    body: 'Calculate in tables, draw on the board, connect cards with lines and talk things over in comments.',
    url: `/site/${RELEASE_NOTES_TOPIC}`,
  },
];

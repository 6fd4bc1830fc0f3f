import { afterEach, expect, it, vi } from 'vitest';
import type { ContentReport } from '#common/api/contentReportsApi.ts';
import { classifyReport } from './contentReportsService.ts';

afterEach(() => vi.unstubAllGlobals());

const report: ContentReport = {
  _id: 'r1',
  boardId: 'b1',
  reason: 'SPAM',
  source: 'DETECTION',
  status: 'OPEN',
  reportTimestamp: 1,
  analysis: { rating: 12, contentAnalysis: { score: 3 } },
};

it.each([
  ['OKAY', 'CLOSED'],
  ['SPAM', 'CONFIRMED'],
])('sends with the verdict %s the status %s and what it rests on', async (classification, status) => {
  const fetch = vi.fn(async (_url: string, _init: RequestInit) => Response.json({ report }));
  vi.stubGlobal('fetch', fetch);
  await classifyReport(report, classification);
  expect(JSON.parse(String(fetch.mock.calls[0]?.[1].body))).toEqual({
    classification,
    status,
    source: 'DETECTION',
    rating: 12,
    contentScore: 3,
  });
});

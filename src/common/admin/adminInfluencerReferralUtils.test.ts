/*
 * Checks how daily counts are folded into totals of 30 days and written as CSV, against a fixed
 * clock.
 */
import { expect, it } from 'vitest';
import { createInfluencerCSVData, parseIndividualInfluencerCounts } from './adminInfluencerReferralUtils.ts';

/**
 * Periods run until a day after this moment, so 2024-03-06 is the last day that is counted.
 */
const NOW = Date.parse('2024-03-05T10:00Z');

// In the first case the zero in December starts nothing: the 66 days from 2024-01-01 on make
// periods of 30, 30 and 6 days.
it.each([
  [
    '66 days over a leap day',
    { '2023-12-01': 0, '2024-01-01': 1, '2024-01-30': 2, '2024-01-31': 4, '2024-02-29': 8, '2024-03-06': 16 },
    [3, 12, 16],
  ],
  ['exactly 30 days', { '2024-02-06': 1, '2024-03-06': 2 }, [3, 0]],
  ['a start after tomorrow', { '2024-03-07': 1 }, [0]],
  ['no count', { '2024-01-01': 0 }, []],
])('folds %s', (_case, counts, totals) => {
  expect(parseIndividualInfluencerCounts({ utmCode: 'a', counts }, NOW).monthlyTotals).toEqual(totals);
});

it('exports the earliest code first, and no code as a formula or as two fields', () => {
  const allCounts = [
    { utmCode: '=1+1' },
    { utmCode: 'a,"b"', counts: { '2024-03-01': 2 } },
    { utmCode: 'early', counts: { '2024-02-01': 1 } },
  ];
  expect(createInfluencerCSVData(allCounts, NOW).split('\n')).toEqual([
    'UTM Code,Start date,0,1',
    'early,2024-02-01,1,0',
    '"a,""b""",2024-03-01,2',
    "'=1+1,",
  ]);
});

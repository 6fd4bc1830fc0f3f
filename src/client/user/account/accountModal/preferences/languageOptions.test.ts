import { expect, it } from 'vitest';
import { parseTableDateTime } from '#common/table/cellTypes/tableInputDateUtils.ts';
import { formatDateTimeText } from '#common/utils/dateText.ts';
import { getLanguageOptions } from './languageOptions.ts';

it('offers only languages in which a table reads back the dates that it writes', () => {
  const date = new Date('2024-05-03T15:04');
  const misread = getLanguageOptions().flatMap(({ id }) => {
    const text = formatDateTimeText(date, { hasTime: true, useTwelveHour: true }, id || 'en-US');
    return parseTableDateTime(text, id || 'en-US')?.numericDateTimeString === '2024-05-03 15:04'
      ? []
      : `${id}: ${text}`;
  });
  expect(misread).toEqual([]);
});

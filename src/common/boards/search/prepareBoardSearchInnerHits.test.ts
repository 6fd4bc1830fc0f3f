import { expect, it } from 'vitest';
import { prepareInnerHits } from './prepareBoardSearchInnerHits.ts';

const MINUTES =
  'Notes from the planning meeting: we agreed that the budget for the new studio will be reviewed in May, after the audit.';

const JAPANESE = '予算は来月決まります。'.padStart(66, '東京の天気は晴れです。').padEnd(132, '東京の天気は晴れです。');
const THAI = 'งบประมาณ'.padStart(71, 'ไปเที่ยวทะเลกับเพื่อน').padEnd(134, 'ไปเที่ยวทะเลกับเพื่อน');

const getExcerpt = (text: string, phrase: string, _id = 'note') =>
  prepareInnerHits('board', [{ _id, elementType: 'CARD', content: ['Other', text] }], phrase)[0]?.content[0];

it.each([
  [MINUTES, 'budget', '...agreed that the [hit]budget[/hit] for the new studio will be reviewed in May...'],
  ['(See the plan.) We plan', 'plan', '(See the [hit]plan[/hit].) We [hit]plan[/hit]'],
  ['\tLamp\t$99.00\t\t2', '99', 'Lamp · $[hit]99[/hit].00 · 2'],
  ['Café menu', 'cafe', '[hit]Café[/hit] menu'],
  ['Costs (a+b)', '(a+', 'Costs [hit](a+[/hit]b)'],
  // Neither writes blanks between its words.
  [
    JAPANESE,
    '予算',
    '...晴れです。東京の天気は晴れです。[hit]予算[/hit]は来月決まります。東京の天気は晴れです。東京の天気は晴れです。東京の天気は晴れ...',
  ],
  [THAI, 'งบประมาณ', '...เที่ยวทะเลกับเพื่อน[hit]งบประมาณ[/hit]ไปเที่ยวทะเลกับเพื่อนไปเที่ยวทะเลกับ...'],
  ['Anything', ' ', undefined],
])('cuts %j around %j', (text, phrase, excerpt) => {
  expect(getExcerpt(text, phrase)).toBe(excerpt);
});

it("leaves the board's own title whole", () => {
  expect(getExcerpt(MINUTES, 'budget', 'board')).toBe(MINUTES.replace('budget', '[hit]budget[/hit]'));
});

/*
 * Puts one planned-out garden board into a test service through `seed.add` and returns its id.
 * Inside `addShowcaseBoard`, `add` sets an element on the canvas at given coordinates, and
 * `addInside` fills an element that exists already with cards, tasks or a swatch. Both return to
 * the same board id, and parents come before their children because each step uses ids that
 * earlier calls gave back. Texts start as plain strings and become Tiptap documents on the way.
 */
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { TABLE_HEADER_BACKGROUND } from '#common/table/tableConstants.ts';
import type { StoredElement } from '#server/app/components/elementStore/elementRows.ts';
import type { TestService } from '#server/testing/testService.ts';

type Content = StoredElement['content'];

const heading = (text: string) => ({ type: 'heading', attrs: { level: 2 }, content: [{ type: 'text', text }] });
const withHeading = (title: string, text: string) => {
  // Takes only the inner nodes of the converted text, since a `doc` cannot sit inside another
  // `doc`. The heading and the paragraphs so end up as siblings.
  const { content } = convertSimpleStringToTiptapContent(text);
  return { type: 'doc' as const, content: [heading(title), ...content] };
};

/**
 * The header counts as row 1 in the formula, so B2:B5 covers the four costs: 1840 + 320 + 760 +
 * 2150 = 5070. A further cost row needs a wider range.
 */
const BUDGET = [
  ['What', 'Cost', 'Paid'],
  ['Reclaimed brick', '1840', 'Yes'],
  ['Pear tree, moved', '320', 'Yes'],
  ['Long table', '760', 'No'],
  ['Drainage', '2150', 'No'],
  ['Together', '=SUM(B2:B5)', ''],
];

/**
 * Spreading `false` adds no key, so a cell carries just what applies to it: 'Cost' (row 0, column
 * 1) gets the header style, '1840' (row 1, column 1) the currency, and 'Yes' its bare value.
 */
const readBudgetCell = (value: string, row: number, column: number) => ({
  value,
  ...(row === 0 && { textStyle: ['BOLD'], background: TABLE_HEADER_BACKGROUND }),
  ...(column === 1 && row > 0 && { type: { name: 'CURRENCY' as const, currency: 'EUR' } }),
});

/** A board as one may look after a week of planning. Answers its id. */
export function addShowcaseBoard({ seed }: TestService, homeId: string) {
  const boardId = seed.add('BOARD', homeId, { content: { title: 'Courtyard garden' } });
  // The score repeats `y`, so elements at the same height share one, as the column and the task
  // list at 4 do.
  const add = (type: ElementType, x: number, y: number, content: Content) =>
    seed.add(type, boardId, {
      location: { parentId: boardId, section: 'CANVAS', position: { x, y, score: y } },
      content,
    });
  // Scores follow the order of `contents` in steps of 1000: three cards get 0, 1000 and 2000. Each
  // call counts afresh from `firstScore`.
  const addInside = (parentId: string, type: ElementType, contents: Content[], firstScore = 0) => {
    for (const [index, content] of contents.entries())
      seed.add(type, parentId, {
        location: { parentId, section: 'INBOX', position: { score: firstScore + index * 1000 } },
        content,
      });
  };

  const ideas = add('COLUMN', 4, 4, { title: 'Ideas' });
  addInside(ideas, 'CARD', [
    { textContent: withHeading('The long table', 'What if it could be rolled outside in summer?'), color: 'YELLOW' },
    { textContent: convertSimpleStringToTiptapContent('Keep the pear tree. Everybody asked for it.'), color: 'GREEN' },
    { textContent: convertSimpleStringToTiptapContent('Warm light along the wall, none on the beds.') },
  ]);
  // Another element type needs a call of its own, which would start at 0 again and tie with the
  // first card. 9000 lies beyond the last card's 2000.
  addInside(
    ideas,
    'COLOR_SWATCH',
    [{ color: '#b5563c', showColorValue: true, media: { width: 340, height: 60 } }],
    9000,
  );

  const tasks = add('TASK_LIST', 42, 4, { title: 'This week', showTitle: true });
  // Indexes 0 and 3 divide by three, so the first and the last task are complete and the two
  // between them open. scripts/picture.ts waits for 'Measure the gate', so a new wording has to be
  // carried over there.
  addInside(
    tasks,
    'TASK',
    ['Measure the gate', 'Second quote for the drainage', 'Order brick samples', 'Ask the neighbours'].map(
      (text, index) => ({ textContent: convertSimpleStringToTiptapContent(text), isComplete: index % 3 === 0 }),
    ),
  );
  const data = BUDGET.map((row, rowIndex) => row.map((value, column) => readBudgetCell(value, rowIndex, column)));
  // The column widths add up to the width of the table: 16 + 10 + 8 = 34.
  add('TABLE', 42, 26, {
    title: 'Budget',
    showTitle: true,
    width: 34,
    tableContent: { data, colWidthsGU: [16, 10, 8] },
  });

  // The index sets both place and size: the boards stand at x 84, 98 and 112 and hold 5, 8 and 11
  // empty cards.
  for (const [index, [title, color]] of [
    ['Plants', 'GREEN'],
    ['Furniture', 'BROWN'],
    ['Opening night', 'PURPLE'],
  ].entries())
    addInside(
      add('BOARD', 84 + index * 14, 4, { title, color }),
      'CARD',
      Array.from({ length: 5 + index * 3 }, () => ({})),
    );

  const questions = add('COLUMN', 4, 50, { title: 'Open questions' });
  addInside(
    questions,
    'CARD',
    ['Who waters the beds in August?', 'Can the gate stay open until ten?'].map((text) => ({
      textContent: convertSimpleStringToTiptapContent(text),
    })),
  );

  const note = add('CARD', 84, 24, {
    textContent: withHeading('Opening night', 'Three of five visitors looked for the entrance on the wrong side.'),
    color: 'PURPLE',
  });
  const poster = add('CARD', 84, 46, {
    textContent: withHeading('Poster', 'The morning light reaches the north bench only in June.'),
    background: { color: 'SAND' },
  });
  // Refers to both cards by id, so it can only be added after them.
  add('LINE', 0, 0, {
    start: { elementId: note, x: 0.5, y: 1 },
    end: { elementId: poster, x: 0.5, y: 0 },
    endStyle: 'ARROW',
    color: 'PURPLE',
  });
  return boardId;
}

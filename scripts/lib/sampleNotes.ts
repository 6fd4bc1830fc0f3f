import type { JsonContent, JsonNode } from '#common/documentEditor/jsonContent.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import type { Stores } from '#server/app/serviceContext.ts';

const TOPICS = ['Courtyard', 'Opening night', 'Budget', 'Materials', 'Interviews', 'Open questions', 'Next week'];
const SENTENCES = [
  'Ask the neighbours before the wall comes down.',
  'The morning light reaches the north bench only in June.',
  'Three of five visitors looked for the entrance on the wrong side.',
  'Reclaimed brick costs less, but takes six weeks to arrive.',
  'Keep the pear tree.',
  'We need a second quote for the drainage by Friday.',
  'What if the long table could be rolled outside?',
  'Mira has the drawings from the last renovation.',
  'Warm colours read better on the poster than on screen.',
];
const ITEMS = ['Measure the gate', 'Call the printer', 'Order samples', 'Book the van', 'Check the permit'];

/** In grid units: room for the tallest sample, and a gap. */
const CELL = { width: 37, height: 19 };
const MARGIN = 4;

const pick = (texts: readonly string[], index: number) => texts[index % texts.length] ?? '';
const plain = (text: string): JsonNode => ({ type: 'text', text });
const bold = (text: string): JsonNode => ({ ...plain(text), marks: [{ type: 'bold' }] });
const paragraph = (...content: JsonNode[]): JsonNode => ({ type: 'paragraph', content });
const heading = (text: string): JsonNode => ({ type: 'heading', attrs: { level: 2 }, content: [plain(text)] });
const list = (items: string[]): JsonNode => ({
  type: 'bulletList',
  content: items.map((item) => ({ type: 'listItem', content: [paragraph(plain(item))] })),
});

/** Every index has a text of its own, and the same one each time. */
export function getSampleText(index: number): JsonContent {
  const title = `${pick(TOPICS, index)} ${index + 1}`;
  const first = pick(SENTENCES, index);
  const second = pick(SENTENCES, index * 2 + 4);
  const shapes = [
    [heading(title), paragraph(plain(`${first} ${second}`))],
    [paragraph(bold(`${title}: `), plain(first))],
    [heading(title), list([0, 1, 2].map((step) => pick(ITEMS, index + step)))],
    [paragraph(bold(title), plain(` ${first}`)), paragraph(plain(second))],
  ];
  return { type: 'doc', content: shapes[index % shapes.length] ?? [] };
}

export type SampleNote = { id: string; column: number; row: number; x: number; y: number };

type SampleBoard = { boardId: string; userId: string; count: number };

/** Fills a board with notes, in rows that make a square. */
export function addSampleNotes({ db, ids, elements }: Stores, { boardId, userId, count }: SampleBoard) {
  const columns = Math.ceil(Math.sqrt(count));
  const now = Date.now();

  function addNote(index: number): SampleNote {
    const id = ids.nextElementId();
    const column = index % columns;
    const row = Math.floor(index / columns);
    const x = MARGIN + column * CELL.width;
    const y = MARGIN + row * CELL.height;
    elements.save({
      _id: id,
      elementType: 'CARD',
      location: { parentId: boardId, section: 'CANVAS', position: { x, y, score: index * DEFAULT_INCREMENT } },
      content: { textContent: getSampleText(index) },
      meta: { creator: userId, modifiedBy: userId, createdTime: now, modifiedTime: now },
    });
    return { id, column, row, x, y };
  }

  return db.transaction(() => Array.from({ length: count }, (_, index) => addNote(index)));
}

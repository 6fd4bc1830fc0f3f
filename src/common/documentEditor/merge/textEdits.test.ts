/*
 * Checks that a long text can travel as its difference to an earlier one and be restored from it
 * exactly. Random paragraphs are edited, and both versions become documents, with or without an
 * origin. getTextBases and withTextEdits pack the change, and readTextEdits unpacks it, once
 * against the right text and once against another, which it must refuse.
 */
import { expect, it } from 'vitest';
import { createDice, type Roll } from '../../testing/dice.ts';
import type { JsonContent, JsonNode } from '../jsonContent.ts';
import { getTextBases } from './textBases.ts';
import { readTextEdits, withTextEdits } from './textEdits.ts';
import { type OriginRun, withOrigin } from './textOrigin.ts';

type Paragraph = { key: string; words: string[] };

const toParagraph = ({ key, words }: Paragraph): JsonNode => ({
  type: 'paragraph',
  attrs: { key },
  content: [{ type: 'text', text: words.join('') }],
});

/** Each word was written in one go, and has a name of its own. */
function write(paragraphs: Paragraph[], isTraced: boolean): JsonContent {
  const text = { type: 'doc' as const, content: paragraphs.map(toParagraph) };
  // The runs follow the words in their order, so moving or removing a paragraph moves or removes
  // its runs too.
  const runs = paragraphs.flatMap(({ words }) => words.map((word): OriginRun => [word, 0, word.length]));
  return isTraced ? withOrigin(text, 'root', runs) : text;
}

function edit(paragraphs: Paragraph[], roll: Roll, name: string) {
  const edited = [...paragraphs];
  for (let count = 1 + roll(3); count > 0; count--) {
    // Never the last paragraph, because the swap below needs one behind it.
    const index = roll(edited.length - 1);
    const { key, words } = edited[index];
    const place = roll(words.length);
    const choice = roll(4);
    if (choice === 0) edited.splice(index, 1);
    else if (choice === 1) edited.splice(index, 0, { key: `${name}${count}`, words: [`${name}${count} `] });
    else if (choice === 2) edited[index] = { key, words: words.toSpliced(place, 0, `${name}${count} `) };
    else edited.splice(index, 0, ...edited.splice(index + 1, 1));
  }
  return edited;
}

it('leads from the text that an edit was made from to the edited one, whatever was done, and from no other', () => {
  for (let seed = 1; seed <= 100; seed++) {
    const roll = createDice(seed);
    // 800 words of at least eight characters make 6400 or more, above the length from which
    // withTextEdits packs a text.
    const paragraphs = Array.from({ length: 40 }, (_, index) => ({
      key: `k${index}`,
      words: Array.from({ length: 20 }, (__, word) => `word${index}x${word} `),
    }));
    const isTraced = roll(3) > 0;
    const edited = edit(paragraphs, roll, 'new');
    const [before, after] = [write(paragraphs, isTraced), write(edited, isTraced)];
    const changes = { title: 'Plan', textContent: after };
    const textBases = getTextBases(changes, (key) => (key === 'textContent' ? before : undefined));

    // The trip through JSON drops undefined fields, as sending would.
    const packed = JSON.parse(JSON.stringify(withTextEdits({ id: 'note', changes, textBases })));
    expect(packed.changes, `seed ${seed}`).toEqual({ title: 'Plan' });
    expect(JSON.stringify(packed).length).toBeLessThan(JSON.stringify(after).length / 2);
    expect(
      readTextEdits(packed.textEdits, () => before),
      `seed ${seed}`,
    ).toEqual({ textContent: after });
    // Made from the same paragraphs, so most of it matches the base and the refusal has to come
    // from small differences.
    const other = write(edit(paragraphs, roll, 'other'), isTraced);
    expect(
      readTextEdits(packed.textEdits, () => other),
      `seed ${seed}`,
    ).toBeUndefined();
  }
});

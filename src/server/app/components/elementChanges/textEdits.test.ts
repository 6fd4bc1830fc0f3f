import { expect } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { isRawContent } from '#common/documentEditor/getEditorType.ts';
import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import { withTextEdits } from '#common/documentEditor/merge/textEdits.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { rawFromText } from '#common/utils/editor/rawUtils.ts';
import { it, remove, update } from '#server/testing/sharedBoard.ts';

it.for([
  ['nodes', toText],
  ['blocks', rawFromText<string>],
] as const)(
  'keeps the words of two people who edit a text of %s and its caption at once, and the later title whole',
  async ([format, toText], { scene }) => {
    const { ann, bob, annElsewhere, seed, boardId, stored } = scene;
    const write = (title: string, text: string) => ({ title, textContent: toText(text), caption: toText(title) });
    const before = write('Plan', 'one tree');
    const id = seed.add('DOCUMENT', boardId, { content: before });
    const edit = (changes: ReturnType<typeof write>) =>
      update(id, changes, { textBases: getTextBases(changes, (key) => before[key as keyof typeof before]) });

    await ann.send(edit(write('Garden plan', 'one tall tree')));
    await bob.send(edit(write('Plan B', 'one tree here')));

    const content = stored(id)?.content;
    expect([content?.title, getEditorJsonText(content?.textContent), getEditorJsonText(content?.caption)]).toEqual([
      'Plan B',
      'one tall tree here',
      'Garden plan B',
    ]);
    expect(isRawContent(content?.textContent)).toBe(format === 'blocks');
    expect((await annElsewhere.take()).findLast(({ type }) => type === 'ELEMENT_UPDATE')).toMatchObject({
      updates: [{ changes: { title: 'Plan B' } }],
    });
  },
);

it.for([
  ['no base', undefined],
  ['a base that does not fit', { textContent: { base: 1, blocks: [[0, 1]] } }],
  ['a base that is no text', { textContent: 'one', title: {} }],
])('replaces the text when an edit has %s', async ([, textBases], { scene }) => {
  const { ann, noteId, stored } = scene;
  await ann.send(update(noteId, { textContent: toText('one') }));
  expect(await ann.send(update(noteId, { textContent: toText('two') }, { textBases }))).toEqual({ status: 200 });
  expect(getEditorJsonText(stored(noteId)?.content?.textContent)).toBe('two');
});

it('leaves the text alone when a commenter’s reaction brings bases of texts', async ({ scene }) => {
  const { ann, eve, seed, boardId, noteId, stored } = scene;
  const textContent = toText('one');
  await ann.send(update(noteId, { textContent }));
  seed.grant(boardId, eve.userId, 9);
  const reaction = { updateType: 'REACTION', reactionLatest: { emojiCode: '1F44D' } };

  const answer = await eve.send(
    update(noteId, { reactions: [] }, { ...reaction, textBases: { textContent: null, caption: null } }),
  );
  expect(answer.status).toBe(200);
  expect(stored(noteId)?.content).toMatchObject({ textContent, reactions: expect.anything() });
});

it('takes an edit of a text that somebody has stored in a form that cannot be merged', async ({ scene }) => {
  const { ann, bob, noteId, stored } = scene;
  const [base, edited] = [toText('one'), toText('two')];
  const broken = {
    type: 'doc',
    content: [{ type: 'paragraph', attrs: null, content: [{ type: 'text', text: 'x' }] }],
  };
  await bob.send(update(noteId, { textContent: broken }));

  const textBases = getTextBases({ textContent: edited }, (key) => (key === 'textContent' ? base : undefined));
  expect(await ann.send(update(noteId, { textContent: edited }, { textBases }))).toEqual({ status: 200 });
  expect(stored(noteId)?.content?.textContent).toEqual(edited);
});

it('takes a long text by its difference, and the whole one once it holds another', async ({ scene }) => {
  const { ann, bob, eve, noteId, stored } = scene;
  const paragraphs = Array.from({ length: 50 }, (_, index) => `Paragraph ${index} has some words. `.repeat(5));
  const write = (lines: string[]) => ({ type: 'doc' as const, content: lines.flatMap((line) => toText(line).content) });
  const [before, after] = [write(paragraphs), write([...paragraphs.with(20, 'Short.'), 'New.'])];
  const textBases = getTextBases({ textContent: after }, (key) => (key === 'textContent' ? before : undefined));
  const edit = { id: noteId, changes: { textContent: after }, textBases };
  const packed = { type: 'ELEMENT_UPDATE', updates: [withTextEdits(edit)] };
  expect(JSON.stringify(packed).length).toBeLessThan(1000);

  await ann.send(update(noteId, { textContent: before }));
  await bob.take();
  expect(await eve.send(packed)).toMatchObject({ status: 403 });
  expect(await ann.send(packed)).toEqual({ status: 200 });
  expect(stored(noteId)?.content?.textContent).toEqual(after);
  expect(await bob.take()).toMatchObject([{ updates: [{ changes: { textContent: after } }] }]);

  expect(await bob.send(packed)).toMatchObject({ status: 409, name: 'ElementDiffUpdateError' });
  await ann.send(remove(noteId));
  expect(await ann.send(packed)).toMatchObject({ status: 409 });
});

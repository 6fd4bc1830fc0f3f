import { mkdtemp, readdir, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import sharp from 'sharp';
import { expect, vi } from 'vitest';
import type { JsonMark, JsonNode } from '#common/documentEditor/jsonContent.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { getMailsTo } from '#server/testing/apiClient.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { it, type Scene } from '#server/testing/sharedBoard.ts';
import { startTestService } from '#server/testing/testService.ts';

import { createExportFiles } from './exportFiles.ts';
import { withHeadlessPage } from './headlessPage.ts';
import { readRichText } from './linear/blocks.ts';
import { writeMarkdown, writePlainText } from './linear/writeText.ts';
import { isArchiveMailed } from './mediaArchive.ts';

const MARKDOWN = { format: 'linear', fileType: ExportMimeType.MARKDOWN };

async function post({ origin }: Pick<Scene, 'origin'>, path: string, { token }: { token: string }, body: object) {
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
  const response = await fetch(`${origin}/media/export/${path}`, {
    method: 'POST',
    headers,
    body: JSON.stringify(body),
  });
  return { status: response.status, ...((await response.json()) as { fileUrl: string; error?: { name: string } }) };
}

const download = async (url: string) => Buffer.from(await (await fetch(url)).arrayBuffer());
const exportBoard = async (scene: Scene, body: object, user = scene.ann) =>
  download((await post(scene, scene.boardId, user, body)).fileUrl);

const toText = (...content: JsonNode[]) => ({ type: 'doc', content: [{ type: 'paragraph', content }] });
const link = (text: string, href: string): JsonNode => ({
  type: 'text',
  text,
  marks: [{ type: 'link', attrs: { href } }],
});

const place = ({ seed, boardId }: Scene, type: ElementType, y: number, content: ElementContent) =>
  seed.add(type, boardId, { location: { parentId: boardId, section: 'CANVAS', position: { x: 0, y } }, content });

const list = ({ seed }: Scene, type: ElementType, parentId: string, content: ElementContent) =>
  seed.add(type, parentId, { location: { parentId, section: 'INBOX', position: { score: 0 } }, content });

const store = ({ stores }: Scene, data: Buffer, name: string) =>
  stores.storage.add(data, { filesOrigin: 'http://files.test', name, contentType: 'application/octet-stream' });

it('writes a board in reading order, without its trash, markup in its texts or unsafe links', async ({ scene }) => {
  scene.seed.change(scene.boardId, { content: { title: 'Garden' } });
  scene.seed.move(scene.noteId, `${scene.boardId}-trash`, 'TRASH');
  const tasksId = list(scene, 'TASK_LIST', place(scene, 'COLUMN', 20, { title: 'Next' }), {});
  list(scene, 'TASK', list(scene, 'TASK', tasksId, { textContent: 'Dig', isComplete: true }), { textContent: 'Plant' });
  place(scene, 'CARD', 10, {
    textContent: toText(link('<b>map</b>', 'https://example.com/'), link(' run', 'javascript:alert(1)')),
  });

  expect(String(await exportBoard(scene, MARKDOWN))).toBe(
    '# Garden\n\n[\\<b\\>map\\</b\\>](<https://example.com/>) run\n\n## Next\n\n- [x] Dig\n    - [ ] Plant\n',
  );
});

it('puts each card under the heading of its own board, and the boards inside a level below', async ({ scene }) => {
  scene.seed.change(scene.boardId, { content: { title: 'Garden' } });
  scene.seed.move(scene.noteId, `${scene.boardId}-trash`, 'TRASH');
  const innerId = place(scene, 'BOARD', 1, { title: 'Suppliers' });
  place({ ...scene, boardId: innerId }, 'BOARD', 1, { title: 'Yards' });
  place({ ...scene, boardId: innerId }, 'CARD', 2, { textContent: 'Mill Road' });
  list(scene, 'CARD', place(scene, 'COLUMN', 2, { title: 'Next' }), { textContent: 'Dig' });
  const price = { value: '99', type: { name: 'CURRENCY', currency: 'USD' } };
  const data = [
    [{ value: 'Tree' }, { value: 'Price' }],
    [{ value: 'Oak' }, price],
  ];
  place(scene, 'TABLE', 3, { tableContent: { data, colWidthsGU: [10, 10] } });
  list(scene, 'CARD', scene.boardId, { textContent: 'A pond?' });

  const text = String(await exportBoard(scene, { ...MARKDOWN, includeChildBoards: true, locale: 'en-US' }));
  expect(text.trim().split(/\n\n/)).toEqual([
    '# Garden',
    '| Tree | Price |\n| --- | --: |\n| Oak | $99.00 |',
    '## Next',
    'Dig',
    '## Unsorted',
    'A pond?',
    '## Suppliers',
    'Mill Road',
    '### Yards',
  ]);
});

it('names the boards inside before the columns, under whose headings they would seem to lie', async ({ scene }) => {
  scene.seed.change(scene.boardId, { content: { title: 'Garden' } });
  list(scene, 'CARD', place(scene, 'COLUMN', 1, { title: 'Next' }), { textContent: 'Dig' });
  place(scene, 'BOARD', 2, { title: 'Suppliers' });
  expect(String(await exportBoard(scene, MARKDOWN))).toBe('# Garden\n\nshared\n\n**Suppliers**\n\n## Next\n\nDig\n');
});

it('keeps the order of a column, but puts no card under a board that stands above it', async ({ scene }) => {
  const columnId = place(scene, 'COLUMN', 1, { title: 'Desserts' });
  const add = (type: ElementType, score: number, content: ElementContent) =>
    scene.seed.add(type, columnId, {
      location: { parentId: columnId, section: 'INBOX', position: { score } },
      content,
    });
  add('DOCUMENT', 1, { title: 'Buns' });
  add('CARD', 2, { textContent: 'Photo of buns' });
  add('BOARD', 3, { title: 'Cakes' });
  add('DOCUMENT', 4, { title: 'Waffles' });
  add('CARD', 5, { textContent: 'Photo of waffles' });
  add('BOARD', 6, { title: 'Pies' });
  add('CARD', 7, { textContent: 'Ask for sugar' });

  const readColumn = async (request: object) =>
    String(await exportBoard(scene, { ...MARKDOWN, ...request }))
      .split('Desserts')[1]
      ?.match(/\w.*\w/g);
  const [buns, waffles] = [
    ['Buns', 'Photo of buns', 'Cakes'],
    ['Waffles', 'Photo of waffles'],
  ];
  expect(await readColumn({})).toEqual([...buns, ...waffles, 'Pies', 'Ask for sugar']);
  expect(await readColumn({ includeChildBoards: true })).toEqual([...buns, ...waffles, 'Ask for sugar', 'Pies']);
});

it('tells who is to do something and by when, on the clock of whoever asks', async ({ scene }) => {
  const due = { showDueDate: true, dueDate: '2026-03-05T22:30:00.000Z', hasDueDateTime: true };
  const assigned = { showAssignments: true, assignments: [{ assigneeId: 'bob', assigneeName: 'Bob' }] };
  list(scene, 'TASK', place(scene, 'TASK_LIST', 1, {}), { textContent: 'Dig', ...due, ...assigned });

  const text = String(await exportBoard(scene, { ...MARKDOWN, locale: 'en-GB', timezone: 'Europe/Helsinki' }));
  expect(text).toContain('- [ ] Dig (Bob, due 6 Mar 2026, 00:30)');
});

it('calculates tables for the day on the clock of whoever asks', async ({ scene }) => {
  const data = [[{ value: '=TEXT(TODAY(),"yyyy-mm-dd")' }]];
  place(scene, 'TABLE', 1, { tableContent: { data, colWidthsGU: [10] } });
  // It is never the same day in both.
  for (const timezone of ['Pacific/Kiritimati', 'Etc/GMT+12']) {
    const getDay = () => new Date().toLocaleDateString('sv-SE', { timeZone: timezone });
    // The day may end meanwhile.
    const dayBefore = getDay();
    const text = String(await exportBoard(scene, { ...MARKDOWN, timezone }));
    expect([dayBefore, getDay()]).toContain(text.match(/\d{4}-\d\d-\d\d/)?.[0]);
  }
});

it('includes the boards inside only for those who may read them', async ({ scene }) => {
  const innerId = scene.seed.add('BOARD', scene.boardId, {
    acl: { [scene.bob.userId]: -1 },
    content: { title: 'Inner' },
  });
  scene.seed.add('CARD', innerId, { content: { textContent: 'Inner note' } });
  const request = { ...MARKDOWN, includeChildBoards: true };

  expect(String(await exportBoard(scene, request))).toContain('Inner note');
  expect(String(await exportBoard(scene, request, scene.bob))).not.toContain('Inner');
});

it('names the board behind a shortcut until that is deleted for good', async ({ scene }) => {
  const { bob, boardId, removeWhole, seed, ann } = scene;
  const innerId = seed.add('BOARD', boardId, { content: { title: 'Marmalade' } });
  place(scene, 'ALIAS', 1, { linkTo: innerId });
  const countNames = async () => String(await exportBoard(scene, MARKDOWN, bob)).split('Marmalade').length - 1;
  expect(await countNames()).toBe(2);
  await ann.send(removeWhole(innerId));
  expect(await countNames()).toBe(0);
});

it('puts text and pictures into Word and PDF files, but fetches nothing from this machine', async ({ scene }) => {
  place(scene, 'CARD', 1, { textContent: 'Fish & <chips>\u0001 Привет' });
  place(scene, 'IMAGE', 2, { image: { original: await store(scene, await createPng(40, 20), 'pond.png') } });
  place(scene, 'IMAGE', 3, { image: { original: `${scene.origin}/img/quorvine-logo.ico` } });
  const drawing = createDrawing([strokeThrough('a', [0, 0], [30, 20])], { width: 40, height: 30 });
  place(scene, 'SKETCH', 4, { drawing });
  place(scene, 'ANNOTATION', 5, { drawing });

  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  expect(strFromU8(files['word/document.xml'] ?? new Uint8Array())).toContain('Fish &amp; &lt;chips&gt; Привет');
  expect(Object.keys(files).filter((name) => name.startsWith('word/media/'))).toHaveLength(3);
  const pdf = await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.PDF }, scene.bob);
  expect(pdf.toString('latin1').match(/\/Subtype \/Image/g)).toHaveLength(3);
});

it('lines up pasted cells in Word', async ({ scene }) => {
  place(scene, 'CARD', 1, { textContent: 'Hour\tWhere' });
  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  expect(strFromU8(files['word/document.xml'] ?? new Uint8Array())).toMatch(/Hour<\/w:t><w:tab\/><w:t[^>]*>Where/);
});

it('prints two tall pictures on a page', async ({ scene }) => {
  const original = await store(scene, await createPng(600, 900), 'tower.png');
  for (const y of [1, 2, 3, 4]) place(scene, 'IMAGE', y, { image: { original } });
  const pdf = await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.PDF });
  expect(pdf.toString('latin1').match(/\/Type \/Page\b/g)).toHaveLength(3);
});

it("keeps a table's first row on the page of the next", async ({ scene }) => {
  const data = ['Name', 'Oak'].map((text) => [{ value: `[${text}](https://trees.test/)` }]);
  for (let y = 1; y <= 40; y++) place(scene, 'TABLE', y, { tableContent: { data, colWidthsGU: [10] } });
  const pdf = await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.PDF });
  const links = pdf.toString('latin1').match(/\/Annots \[[^\]]*/g) ?? [];
  expect(links.map((ofPage) => (ofPage.split(' R').length - 1) % 2)).toEqual([0, 0, 0, 0]);
});

it('shows a small drawing in its own size, and names a picture that is damaged', async ({ scene }) => {
  const original = await store(scene, await createPng(400, 200), 'icon.png');
  place(scene, 'IMAGE', 2, { image: { original, regular: original, width: 40, height: 20 } });
  const damaged = await store(scene, Buffer.from('no picture'), 'original.png');
  place(scene, 'IMAGE', 3, { uploadFilename: 'pond.png', image: { original: damaged } });

  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  const text = strFromU8(files['word/document.xml'] ?? new Uint8Array());
  expect(text).toContain(`<wp:extent cx="${30 * 12_700}" cy="${15 * 12_700}"/>`);
  expect(text).toContain('>(Image: pond.png)<');
  expect(text).not.toContain('http://files.test');
});

it('puts a photo into Word as sharp as it is to be printed', async ({ scene }) => {
  const [large, huge] = [await createPng(800, 2), await createPng(1600, 4)];
  const image = { large: await store(scene, large, 'large.png'), huge: await store(scene, huge, 'huge.png') };
  place(scene, 'IMAGE', 2, { image });
  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  const name = Object.keys(files).find((path) => path.startsWith('word/media/')) ?? '';
  expect(await sharp(files[name]).metadata()).toMatchObject({ width: 1200 });
});

it("keeps a board's name out of the text of a note with headings", async ({ scene }) => {
  const write = (y: number, ...content: JsonNode[]) =>
    place(scene, 'CARD', y, { textContent: { type: 'doc', content } });
  const say = (type: 'heading' | 'paragraph', text: string): JsonNode => ({ type, content: [{ type: 'text', text }] });
  write(1, say('heading', 'Soup'), say('paragraph', 'Boil.'));
  place(scene, 'BOARD', 2, { title: 'Kitchen' });
  write(3, say('heading', 'Places'));
  place(scene, 'BOARD', 4, { title: 'Cellar' });

  const text = String(await exportBoard(scene, MARKDOWN));
  expect(text.match(/Soup|Boil|Kitchen|Places|Cellar/g)).toEqual(['Kitchen', 'Soup', 'Boil', 'Places', 'Cellar']);
});

it('leaves on a picture what was drawn on it, as far as a crop still shows it', async ({ scene }) => {
  const original = await store(scene, await createPng(40, 20), 'pond.png');
  const drawing = createDrawing([{ ...strokeThrough('a', [300, 50], [300, 150]), size: 80, color: 'RED' }], {
    width: 400,
    height: 200,
  });
  place(scene, 'IMAGE', 2, {
    image: { original, width: 40, height: 20 },
    originalImage: { width: 80, height: 40 },
    imageEditorData: { x: 40, y: 0, width: 40, height: 20, rotate: 0 },
    drawing,
  });

  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  const [picture = new Uint8Array()] = Object.keys(files)
    .filter((name) => name.startsWith('word/media/'))
    .map((name) => files[name]);
  const readRed = async (left: number) =>
    (await sharp(picture).extract({ left, top: 10, width: 1, height: 1 }).raw().toBuffer())[0];
  expect(await readRed(19)).toBeGreaterThan(200);
  expect(await readRed(2)).toBeLessThan(50);
});

const toNode = (type: JsonNode['type'], ...content: JsonNode[]): JsonNode => ({ type, content });
const write = (text: string, mark?: JsonMark): JsonNode =>
  toNode('paragraph', { type: 'text', text, marks: mark && [mark] });
const toList = (type: JsonNode['type'], start: number, ...items: JsonNode[][]): JsonNode => ({
  ...toNode(type, ...items.map((content) => toNode('listItem', ...content))),
  attrs: { start },
});

it('keeps apart in Markdown what stands apart: lists, the lines of a quote, code and addresses', async ({ scene }) => {
  const code: JsonNode = { ...toNode('codeBlock', { type: 'text', text: 'a_b()' }), attrs: { language: 'js' } };
  place(scene, 'CARD', 1, {
    textContent: toNode(
      'doc',
      toList('bulletList', 1, [write('Oak'), toList('orderedList', 3, [write('old')])], [write('Ash')]),
      toList('orderedList', 1, [write('Dig')]),
      toNode('blockquote', write('one'), write('two')),
      code,
      write('See https://trees.example/a_b now'),
    ),
  });

  expect(
    String(await exportBoard(scene, MARKDOWN))
      .split('\n\n')
      .slice(2),
  ).toEqual([
    '- Oak\n    3. old\n- Ash',
    '1. Dig',
    '> one\n>\n> two',
    '```js\na_b()\n```',
    'See <https://trees.example/a_b> now\n',
  ]);
});

it.each([
  [
    ExportMimeType.PLAIN_TEXT,
    'trees (https://trees.example/trees) an old site (https://old.example/) new.example münchen.example/ß 030 110',
  ],
  [
    ExportMimeType.MARKDOWN,
    '[trees](<https://trees.example/trees>) [an **old** site](<https://old.example/>) [new.example](<https://new.example/>) [münchen.example/ß](<https://xn--mnchen-3ya.example/%C3%9F>) [030 110](<tel:030110>)',
  ],
])('writes each address once as %s', async (fileType, expected) => {
  const old = 'https://old.example/';
  const bold = link('old', old);
  bold.marks?.push({ type: 'bold' });
  const space: JsonNode = { type: 'text', text: ' ' };
  const links = [link('an ', old), bold, link(' site ', old), link('new.example', 'new.example'), space];
  links.push(link('münchen.example/ß', 'https://xn--mnchen-3ya.example/%C3%9F'), space, link('030 110', 'tel:030110'));
  const blocks = readRichText(toText(link('trees', 'https://trees.example/trees'), space, ...links), 0);
  const write = fileType === ExportMimeType.MARKDOWN ? writeMarkdown : writePlainText;
  expect(write(blocks)).toBe(`${expected}\n`);
});

it('gives Word real lists, each with its own numbers, and the colours of the text', async ({ scene }) => {
  place(scene, 'CARD', 1, {
    textContent: toNode(
      'doc',
      toList('orderedList', 4, [write('four'), toList('orderedList', 1, [write('inner')])], [write('five')]),
      write('between', { type: 'highlight', attrs: { color: 'green' } }),
      toList('orderedList', 1, [write('one')]),
    ),
  });

  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  const [text, numbering] = ['document', 'numbering'].map((name) =>
    strFromU8(files[`word/${name}.xml`] ?? new Uint8Array()),
  );
  const items = [...(text?.matchAll(/<w:ilvl w:val="(\d)"\/><w:numId w:val="(\d+)"/g) ?? [])];
  const [four, inner, five, one] = items.map(([, level, id]) => {
    const [, start] = new RegExp(`w:numId="${id}".*?startOverride w:val="(\\d+)"`, 's').exec(numbering ?? '') ?? [];
    return { level, id, start };
  });
  expect([four, inner, one]).toMatchObject([
    { level: '0', start: '4' },
    { level: '1', start: '1' },
    { level: '0', start: '1' },
  ]);
  expect(five).toEqual(four);
  expect(text).toMatch(/w:fill="DAF88D"[^t]*<w:t[^>]*>between/);
});

it('gives each paragraph and cell in Word the direction of its first letter', async ({ scene }) => {
  place(scene, 'CARD', 1, { textContent: toNode('doc', write('Plan לשנת 2024!'), write('שלום, Ann 3.')) });
  place(scene, 'TABLE', 2, { tableContent: { data: [[{ value: 'قهوة' }, { value: 'Tea' }]], colWidthsGU: [10, 10] } });

  const files = unzipSync(await exportBoard(scene, { format: 'linear', fileType: ExportMimeType.DOCX }));
  const paragraphs = strFromU8(files['word/document.xml'] ?? new Uint8Array()).match(/<w:p>.*?<\/w:p>/gs) ?? [];
  const describeRun = (run: string) => (run.includes('<w:rtl/>') ? '<' : '>') + run.replace(/<[^>]*>/g, '');
  const described = paragraphs.map((paragraph) => [
    paragraph.includes('<w:bidi/>'),
    ...(paragraph.match(/<w:r>.*?<\/w:r>/gs) ?? []).map(describeRun),
  ]);
  expect(described).toEqual(
    expect.arrayContaining([
      [false, '>Plan ', '<לשנת', '> 2024!'],
      [true, '<שלום, ', '>Ann 3', '<.'],
      [true, '<قهوة'],
      [false, '>Tea'],
    ]),
  );
});

it('refuses strangers, a second export at once, too many cards, and a canvas without a browser', async ({ scene }) => {
  const { ann, bob, eve, boardId, homeId } = scene;
  expect(await post(scene, boardId, eve, MARKDOWN)).toMatchObject({ status: 403 });
  expect(await post(scene, boardId, bob, { format: 'canvas', fileType: ExportMimeType.PNG })).toMatchObject({
    status: 400,
  });
  // Making a picture of it takes a while.
  place(scene, 'SKETCH', 4, {
    drawing: createDrawing([strokeThrough('a', [0, 0], [30, 20])], { width: 40, height: 30 }),
  });
  const order = { ...MARKDOWN, fileType: ExportMimeType.DOCX };
  const atOnce = await Promise.all([order, order].map((each) => post(scene, boardId, bob, each)));
  expect(atOnce.map(({ status }) => status).sort()).toEqual([200, 429]);
  expect(await post(scene, boardId, bob, MARKDOWN)).toMatchObject({ status: 200 });

  scene.stores.db.transaction(() => Array.from({ length: 1001 }, () => scene.seed.add('CARD', homeId)));
  expect((await post(scene, homeId, ann, MARKDOWN)).error?.name).toBe('LimitExceededError');
});

async function installSilentBrowser() {
  const folder = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  const program = join(folder, 'silent-browser');
  await writeFile(program, `#!${process.execPath}\nsetInterval(() => {}, 1000);`, { mode: 0o755 });
  return { folder, program };
}

it('gives up what takes too long to draw, and says why', async () => {
  const { folder, program } = await installSilentBrowser();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const refusal = withHeadlessPage({ program, hasSandbox: true }, async () => 'drawn').catch((error) => error);
  await vi.waitFor(() => expect(vi.getTimerCount()).toBe(1));
  vi.advanceTimersByTime(100_000);
  vi.useRealTimers();
  expect(await refusal).toMatchObject({ message: 'This takes too long to draw' });
  await rm(folder, { recursive: true });
});

it('makes a plainer PDF when the browser fails, and says so in the log', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const service = await startTestService({ browser: { program: process.execPath, hasSandbox: true } });
  const ann = await service.signUp();
  const order = { format: 'linear', fileType: ExportMimeType.PDF };
  const { fileUrl } = await post(service, ann.homeId, ann, order);
  expect((await download(fileUrl)).toString('latin1', 0, 5)).toBe('%PDF-');
  expect(warn.mock.calls.join()).toContain('did not start');
  warn.mockRestore();
  await service.close();
});

it('leaves nothing of an export behind that the end of the service has cut off', async () => {
  const { folder, program } = await installSilentBrowser();
  vi.stubEnv('TMPDIR', folder);
  const service = await startTestService({ browser: { program, hasSandbox: true } });
  const ann = await service.signUp();
  const order = { format: 'canvas', fileType: ExportMimeType.PNG };
  const exporting = post(service, ann.homeId, ann, order).catch(() => 'cut off');
  await expect.poll(() => readdir(folder)).toContainEqual(expect.stringContaining('export'));

  await service.close();
  expect(await exporting).toBe('cut off');
  expect(await readdir(folder)).toEqual(['silent-browser']);
  vi.unstubAllEnvs();
  await rm(folder, { recursive: true });
});

it('serves an export for an hour', async ({ scene }) => {
  const { fileUrl } = await post(scene, scene.boardId, scene.ann, MARKDOWN);
  const twoHoursAgo = new Date(Date.now() - 7_200_000);
  await utimes(join(scene.stores.exportFiles.folder, fileUrl.split('/').at(-2) ?? ''), twoHoursAgo, twoHoursAgo);
  expect((await fetch(fileUrl)).status).toBe(404);
});

it('packs each file once, under safe and distinct names, names what is missing, and tells only the asker', async ({
  scene,
}) => {
  const { ann, bob } = scene;
  for (const text of ['one', 'two'])
    place(scene, 'FILE', 1, {
      file: { filename: '../plan.txt', size: 3, url: await store(scene, Buffer.from(text), 'plan.txt') },
    });
  const renamed = { filename: 'scan 7.txt', url: await store(scene, Buffer.from('three'), 'scan 7.txt') };
  place(scene, 'FILE', 1, { title: 'Äpfel', file: renamed });
  place(scene, 'FILE', 2, { title: 'Äpfel again', file: renamed });
  const damaged = { filename: 7, url: await store(scene, Buffer.from('four'), 'damaged.txt') };
  place(scene, 'FILE', 1, { file: damaged as never });
  place(scene, 'IMAGE', 2, { image: { original: 'http://10.0.0.1/private.png' } });
  await post(scene, `${scene.boardId}/zip`, ann, { sessionId: 'window-1' });

  const mail = await vi.waitUntil(
    async () => (await getMailsTo(scene.origin, ann.email)).find(({ subject }) => subject.includes('.zip')),
    10_000,
  );
  const files = unzipSync(await download(mail.links[0] ?? ''));
  const names = ['Not included.txt', 'damaged.txt', 'plan (2).txt', 'plan.txt', 'Äpfel.txt'];
  expect(Object.keys(files).sort()).toEqual(names);
  expect(await ann.take()).toMatchObject([
    { type: 'BOARD_EXPORT_MEDIA', sessionId: 'window-1', downloadUrl: mail.links[0] },
  ]);
  expect(await bob.take()).toEqual([]);
});

it.each([
  [50e6, false],
  [50.1e6, true],
])('mails an archive of %s bytes: %s', (size, expected) => {
  const find = () => ({ id: 'file', contentType: '', size });
  expect(isArchiveMailed({ find }, [{ elementType: 'IMAGE', content: { image: { original: 'address' } } }])).toBe(
    expected,
  );
});

it('announces a mail only for pictures from elsewhere, not for uploaded ones', async ({ scene }) => {
  async function order() {
    const answer = await post(scene, `${scene.boardId}/zip`, scene.ann, { sessionId: 'window-1' });
    await vi.waitUntil(async () => (await scene.ann.take()).length > 0);
    return answer;
  }
  place(scene, 'IMAGE', 1, { image: { original: await store(scene, await createPng(4, 2), 'pond.png') } });
  expect(await order()).toMatchObject({ isMailed: false });
  place(scene, 'IMAGE', 2, { image: { original: 'http://10.0.0.1/private.png' } });
  expect(await order()).toMatchObject({ isMailed: true });
});

it("lets the old exports of a person make room for a new one, and nobody else's", async ({ onTestFinished }) => {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rm(dataDir, { recursive: true }));
  const files = createExportFiles(dataDir, 10);
  const add = (person: string) => files.add(person, 'a.zip', [Buffer.alloc(2), Buffer.alloc(2)]);
  const keys: string[] = [];
  for (const person of ['ann', 'bob', 'ann', 'ann']) keys.push((await add(person)).split('/')[2] ?? '');
  expect(keys.map(files.has)).toEqual([false, true, true, true]);
});

it('has whoever holds most make room on a disk that fills up, and gives up an export that finds none', async ({
  onTestFinished,
}) => {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rm(dataDir, { recursive: true }));
  const files = createExportFiles(dataDir, 100, () => 12);
  const add = async (person: string, size: number) => {
    const path = await files.add(person, 'a.zip', Array(size).fill(Buffer.alloc(1)));
    return path.split('/')[2] ?? '';
  };
  const keys: string[] = [];
  for (const [person, size] of [
    ['ann', 4],
    ['bob', 3],
    ['ann', 4],
    ['eve', 4],
  ] as const)
    keys.push(await add(person, size));
  expect(keys.map(files.has)).toEqual([false, true, true, true]);
  await expect(add('max', 13)).rejects.toThrow('no room');
  expect(await readdir(join(dataDir, 'exports'))).not.toHaveLength(0);
});

it('keeps the files from readers where the owner has switched downloads off', async ({ scene }) => {
  scene.seed.change(scene.homeId, { content: { publishedMediaDownloadDisabled: true } });
  scene.seed.grant(scene.boardId, scene.bob.userId, 1);
  expect(await post(scene, `${scene.boardId}/zip`, scene.bob, { sessionId: 's' })).toMatchObject({ status: 403 });
});

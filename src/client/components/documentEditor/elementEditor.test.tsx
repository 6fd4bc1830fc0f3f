import type { Editor } from '@tiptap/core';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { JsonContent, JsonMark, JsonNode } from '#common/documentEditor/jsonContent.ts';
import { mergeTexts } from '#common/documentEditor/merge/mergeTexts.ts';
import { withOrigin } from '#common/documentEditor/merge/textOrigin.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { splitOffSelection } from '../../element/card/clipper/splitOffSelection.ts';
import { getCardTiptapExtensions } from '../../element/card/editor/cardTiptapExtensions.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import type { TextProps } from './elementTextTypes.ts';
import { createElementEditor } from './live/createElementEditor.ts';
import { renderTextHtml } from './static/renderTextHtml.ts';
import { saveActiveEditor } from './store/activeEditorActions.ts';
import { setActiveTiptapEditor } from './store/activeTiptapEditor.ts';
import { configureTiptapEditorStore } from './store/configureTiptapEditorStore.ts';
import { typeText } from './testing/typeText.ts';

const text = (value: string, ...marks: JsonMark[]): JsonNode => ({ type: 'text', text: value, marks });
const node =
  (type: JsonNode['type'], attrs?: JsonNode['attrs']) =>
  (...children: (JsonNode | string)[]): JsonNode => ({
    type,
    attrs,
    content: children.map((child) => (typeof child === 'string' ? text(child) : child)),
  });
const doc = (...content: JsonNode[]): JsonContent => ({ type: 'doc', content });
const [p, h1, li, ul, ol, quote, code] = (
  ['paragraph', 'heading', 'listItem', 'bulletList', 'orderedList', 'blockquote', 'codeBlock'] as const
).map((type) => node(type));
const link = (href: string): JsonMark => ({ type: 'link', attrs: { href } });

const saveContent = vi.fn();
let editor: Editor;

function open(content: JsonContent, props: Partial<TextProps> = {}) {
  const extensions = getCardTiptapExtensions(() => ({ isEditable: true, isEditing: true, saveContent, ...props }));
  editor = createElementEditor(document.createElement('div'), extensions, content);
  editor.setEditable(true, false);
}

function press(key: string, modifiers: KeyboardEventInit = {}) {
  const { view } = editor;
  view.someProp('handleKeyDown', (handle) => handle(view, new KeyboardEvent('keydown', { key, ...modifiers })));
}

/** Opens the blocks with "|" as the caret, or two of them as the ends of the selection. */
function openSelected(...blocks: JsonNode[]) {
  open(doc(...blocks));
  const ends: number[] = [];
  editor.state.doc.descendants((child, position) => {
    for (const { index } of child.text?.matchAll(/\|/g) ?? []) ends.push(position + index);
  });
  for (const end of ends.toReversed()) {
    editor.view.dispatch(editor.state.tr.delete(end, end + 1).setMeta('addToHistory', false));
  }
  editor.commands.setTextSelection({ from: ends[0], to: ends.length > 1 ? ends[1] - 1 : ends[0] });
}

const getShape = () => editor.getHTML().replace(/ [\w-]+="[^"]*"|<\/?(?:div|span)[^>]*>/g, '');

beforeEach(() => {
  vi.useFakeTimers();
  saveContent.mockClear();
});
afterEach(() => {
  editor.destroy();
  vi.useRealTimers();
});

describe('static markup', () => {
  const bold: JsonMark = { type: 'bold' };
  const everyMark = text(
    'all',
    { type: 'highlight', attrs: { color: 'pink' } },
    { type: 'underline' },
    { type: 'italic' },
    bold,
    { type: 'strike' },
    link('https://a.example/'),
    { type: 'code' },
  );
  const task = (checked: boolean) => node('taskItem', { checked });

  it.each<[string, JsonContent]>([
    ['the placeholder', doc(p())],
    ['an empty centred heading', doc(node('heading', { level: 2, textAlign: 'center' })())],
    ['breaks and empty lines', doc(p('a <b> & "c"', { type: 'hardBreak' }), p(), node('smallText')('s'))],
    ['marks', doc(p(everyMark, text('a', bold), text('b', bold, { type: 'textStyle', attrs: { color: 'red' } })))],
    ['a mention', doc(p(text('@Ann', { type: 'textMention', attrs: { userId: 'u', mentionKey: 'k' } })))],
    ['mail addresses', doc(p('ask ann.b@mail.example.org, or x@y'))],
    ['typed addresses', doc(p('see www.exam', text('ple.com now', bold)), code('www.example.com\n'))],
    ['lists', doc(node('orderedList', { start: 3 })(li(p('a'), ul(li(p('b'))))), quote(p('q')))],
    ['a checklist', doc(node('taskList')(task(true)(p('a')), task(false)(p())))],
  ])('is what the editor draws: %s', (_name, content) => {
    open(content, { placeholder: 'Start' });
    const drawn = document.createElement('div');
    drawn.innerHTML = renderTextHtml(content, { placeholder: 'Start' });
    const live = document.createElement('div');
    live.innerHTML = editor.view.dom.innerHTML;
    expect(drawn.isEqualNode(live), `${drawn.innerHTML}\n${live.innerHTML}`).toBe(true);
  });

  it('marks a search hit with its positions in the editor', () => {
    const content = doc(p('x'), ul(li(p('a Café'))));
    open(content);
    const [, from, to] = /data-poi-id="(\d+)-(\d+)"/.exec(renderTextHtml(content, { query: 'cafe' })) ?? [];
    expect(editor.state.doc.textBetween(Number(from), Number(to))).toBe('Café');
  });

  it('lets nothing that is stored run a script', () => {
    const content = doc(
      node('paragraph', { textAlign: '"><img>' as 'left' })(
        text('<img src=x>', link('javascript:alert(1)')),
        text('b', { type: 'textMention', attrs: { userId: '"><img>' } }),
        text('c', { type: 'constructor' as 'bold' }),
      ),
    );
    open(content);
    const drawn = document.createElement('div');
    drawn.innerHTML = renderTextHtml(content);
    expect([drawn, editor.view.dom].map((root) => root.querySelector('img, [href]'))).toEqual([null, null]);
    expect(editor.commands.setLink({ href: 'file:///etc/passwd' })).toBe(false);
  });
});

describe('editing', () => {
  it('keeps the text of content that does not fit the schema', () => {
    open(doc(p('a'), node('callout' as 'paragraph')('b'), ul(p('c'))));
    expect(getShape()).toBe('<p>a</p><p>b</p><ul><li><p>c</p></li></ul>');
  });

  it.each([
    ['*a* __b__ _c_ ~d~', '<p><strong>a</strong> <strong>b</strong> <em>c</em> <s>d</s></p>'],
    ['2 * 3 * 4, ~5 or ~6', '<p>2 * 3 * 4, ~5 or ~6</p>'],
    ['(*a*) "_b c_" 5*, 6*, *7, *8', '<p>(<strong>a</strong>) "<em>b c</em>" 5*, 6*, *7, *8</p>'],
    ['==a== `b` ~~c~~', '<p><mark>a</mark> <code>b</code> <s>c</s></p>'],
    ['これは**重要**です、2*3*4、好~~谢~~', '<p>これは<strong>重要</strong>です、2*3*4、好~~谢~~</p>'],
    ['# a\n### b\n> c', '<h1>a</h1><h2>b</h2><blockquote><p>c</p></blockquote>'],
    ['• a\nb\n\nc', '<ul><li><p>a</p></li><li><p>b</p></li></ul><p>c</p>'],
    ['[] a', '<ul><li><p>a</p></li></ul>'],
    ['a\n[X] b', '<p>a</p><ul><li><p>b</p></li></ul>'],
    ['- a\n\tb', '<ul><li><p>a</p><ul><li><p>b</p></li></ul></li></ul>'],
    ['- a\n- b\n1. c', '<ul><li><p>a</p></li><li><p>b</p></li><li><p>1. c</p></li></ul>'],
    ['- a\n- [x] b\n- [ ] c', '<ul><li><p>a</p></li></ul><ul><li><p>b</p></li><li><p>c</p></li></ul>'],
    ['[a b](c.example/d "e") f[i](x)', '<p><a>a b</a> f[i](x)</p>'],
    ['``` if {\na', '<pre><code>if {\n    a</code></pre>'],
    ['```if (a) {', '<pre><code>if (a) {</code></pre>'],
    ['```js\na', '<pre><code>a</code></pre>'],
  ])('typing %j', (typed, shape) => {
    open(doc(p()));
    typeText(editor, typed);
    expect(getShape()).toBe(shape);
  });

  it('takes Shift for Shift with Caps Lock on', () => {
    open(doc(p('a')));
    editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { key: 'b', ctrlKey: true, shiftKey: true }));
    expect(getShape()).toBe('<blockquote><p>a</p></blockquote>');
  });

  it('keeps the address of a link as it was typed, and completes it on the screen', () => {
    open(doc(p('a')));
    editor.chain().selectAll().setLink({ href: 'example.com/a' }).run();
    expect(editor.getJSON().content[0].content?.[0].marks?.[0].attrs?.href).toBe('example.com/a');
    expect(editor.view.dom.querySelector('a')?.href).toBe('https://example.com/a');
  });

  it('ticks the items of a checklist whose marker says so', () => {
    open(doc(p()));
    typeText(editor, 'a\n[] b\n[x] c\n- [x] d');
    expect(getShape()).toBe('<p>a</p><ul><li><p>b</p></li><li><p>c</p></li><li><p>d</p></li></ul>');
    expect(editor.view.dom.querySelectorAll('li[data-checked="true"]')).toHaveLength(2);
  });

  const mod = { ctrlKey: true };
  const modShift = { ctrlKey: true, shiftKey: true };

  it.each<[string, JsonNode[], Parameters<typeof press>, string]>([
    ['makes a list', [h1('|a'), p('b|')], ['8', modShift], '<ul><li><p>a</p></li><li><p>b</p></li></ul>'],
    ['changes the kind of a list', [ol(li(p('a|')))], ['U', modShift], '<ul><li><p>a</p></li></ul>'],
    ['unwraps nested lists', [ul(li(p('|a'), ul(li(p('b|')))))], ['8', modShift], '<p>a</p><p>b</p>'],
    [
      'lifts an item to make a heading',
      [ul(li(p('a|')), li(p('b')))],
      ['1', modShift],
      '<h1>a</h1><ul><li><p>b</p></li></ul>',
    ],
    ['quotes', [h1('|a'), ul(li(p('b|')))], ['B', modShift], '<blockquote><p>a</p><p>b</p></blockquote>'],
    ['unquotes', [quote(p('a|'))], ["'", mod], '<p>a</p>'],
    ['makes one code block', [p('|a'), p('b'), p('c|d')], ['.', mod], '<pre><code>a\nb\ncd</code></pre>'],
    ['centres', [p('|a'), p('b|')], ['\\', mod], '<p>a</p><p>b</p>'],
    ['makes inline code', [p('a|b|c')], ['.', mod], '<p>a<code>b</code>c</p>'],
    ['joins onto a quote', [quote(p('a')), p('|b')], ['Backspace'], '<blockquote><p>ab</p></blockquote>'],
    ['joins the next line of a list', [ul(li(p('a|')), li(p('b')))], ['Delete'], '<ul><li><p>ab</p></li></ul>'],
    [
      'joins a nested line',
      [ul(li(p('a|'), ul(li(p('b')), li(p('c')))), li(p('d')))],
      ['Delete'],
      '<ul><li><p>ab</p><ul><li><p>c</p></li></ul></li><li><p>d</p></li></ul>',
    ],
    [
      'joins the line above the nested one',
      [ul(li(p('a'), ul(li(p('b|')))), li(p('c')))],
      ['Delete'],
      '<ul><li><p>a</p><ul><li><p>bc</p></li></ul></li></ul>',
    ],
    [
      'joins the first line of a list',
      [p('a|'), ul(li(p('b')), li(p('c')))],
      ['Delete'],
      '<p>ab</p><ul><li><p>c</p></li></ul>',
    ],
    [
      'joins the line after a list',
      [ul(li(p('a|'))), p('b'), p('c')],
      ['Delete'],
      '<ul><li><p>ab</p></li></ul><p>c</p>',
    ],
    ['takes away an empty line alone', [p('|'), h1('b')], ['Delete'], '<h1>b</h1>'],
    ['joins code with its line breaks', [p('a|'), code('b\nc')], ['Delete'], '<p>ab<br>c</p>'],
    ['takes a heading back', [p('a'), h1('|b')], ['Backspace'], '<p>a</p><p>b</p>'],
    ['goes back to the indentation stop', [code('a\n    b\n    |')], [')'], '<pre><code>a\n    b\n)</code></pre>'],
    ['leaves the blank after a word', [p('word |')], [')'], '<p>word </p>'],
    ['indents each selected line', [p('|a'), p('b|')], ['Tab'], '<p>    a</p><p>    b</p>'],
    ['indents by one stop more', [p('        |a')], ['Tab'], '<p>            a</p>'],
    [
      'nests the selected items of a list, but for its first',
      [p('|a'), ul(li(p('b')), li(p('c'), ul(li(p('d')), li(p('e')))), li(p('f|')))],
      ['Tab'],
      '<p>    a</p><ul><li><p>b</p><ul><li><p>c</p><ul><li><p>d</p></li><li><p>e</p></li></ul></li><li><p>f</p></li></ul></li></ul>',
    ],
    [
      'nests each selected item in its own list',
      [ul(li(p('a'), ul(li(p('|b')), li(p('c')))), li(p('d|')))],
      ['Tab'],
      '<ul><li><p>a</p><ul><li><p>b</p><ul><li><p>c</p></li></ul></li><li><p>d</p></li></ul></li></ul>',
    ],
    ['unindents', [p('    a|')], ['Tab', { shiftKey: true }], '<p>a</p>'],
  ])('%s', (_name, blocks, keys, shape) => {
    openSelected(...blocks);
    press(...keys);
    expect(getShape()).toBe(shape);
  });

  it('keeps an empty last line, which the browser would take away at Delete', () => {
    openSelected(p('a'), p('|'));
    const { view } = editor;
    const event = new KeyboardEvent('keydown', { key: 'Delete' });
    expect(view.someProp('handleKeyDown', (handle) => handle(view, event))).toBe(true);
    expect(getShape()).toBe('<p>a</p><p></p>');
  });

  it('keeps the selection at its words as they become a list', () => {
    openSelected(p('a'), p('b|c'), p('de|f'));
    press('8', modShift);
    const { from, to } = editor.state.selection;
    expect(editor.state.doc.textBetween(from, to, '/')).toBe('c/de');
  });

  it('centres a whole text with a list in it, and takes that back', () => {
    open(doc(p('a'), ul(li(p('b')))));
    editor.commands.selectAll();
    for (const centred of [2, undefined]) {
      press('\\', { ctrlKey: true });
      expect(editor.getHTML().match(/center/g)?.length).toBe(centred);
    }
  });

  it('keeps the selected words marked while the focus is elsewhere', () => {
    openSelected(p('a |bc| d'));
    const getMarked = () => editor.view.dom.querySelector('.virtual-selection')?.textContent;
    const getMarkedAfter = (event: string) => {
      editor.view.dom.dispatchEvent(new FocusEvent(event));
      return getMarked();
    };
    expect(getMarkedAfter('blur')).toBe('bc');
    editor.commands.setColor('red');
    expect(getMarked()).toBe('bc');
    expect(getMarkedAfter('focus')).toBeUndefined();
    editor.commands.setTextSelection(1);
    expect(getMarkedAfter('blur')).toBeUndefined();
  });

  it('starts a new line without styles and with a key of its own', () => {
    openSelected(p(text('a|', { type: 'bold' })));
    typeText(editor, '\nb');
    expect(getShape()).toBe('<p><strong>a</strong></p><p>b</p>');
    const keys = editor.state.doc.children.map(({ attrs }) => attrs.key);
    expect(new Set(keys.filter(Boolean)).size).toBe(2);
  });

  it('keeps the style of the next words while their line becomes a list', () => {
    open(doc(p()));
    editor.commands.toggleBold();
    editor.commands.toggleBulletList();
    typeText(editor, 'a');
    expect(getShape()).toBe('<ul><li><p><strong>a</strong></p></li></ul>');
  });

  it('forgets the style of a text that is deleted as a whole', () => {
    openSelected(p(text('|a|', { type: 'bold' })));
    press('Backspace');
    typeText(editor, 'b');
    expect(getShape()).toBe('<p>b</p>');
  });

  it('keeps typed addresses marked while the text around them changes', () => {
    const getLinks = () => [...editor.view.dom.querySelectorAll('a')].map(({ textContent }) => textContent);
    openSelected(p('www.a.com'), p('see www.b.example.c|'), p('c@c.com'));
    expect(getLinks()).toEqual(['www.a.com', 'www.b.example.c', 'c@c.com']);
    typeText(editor, 'om/x\ny');
    expect(getLinks()).toEqual(['www.a.com', 'www.b.example.com/x', 'c@c.com']);
    editor.commands.setTextSelection(editor.state.selection.head - 1);
    editor.commands.joinBackward();
    editor.commands.setTextSelection({ from: 1, to: 5 });
    editor.commands.deleteSelection();
    expect(getLinks()).toEqual(['a.com', 'www.b.example.com/xy', 'c@c.com']);
    editor.chain().selectAll().toggleCode().run();
    expect(getLinks()).toEqual([]);
  });

  it('saves the emptied text before it gives up the element', () => {
    const onEmptyBackspace = vi.fn(() => saveContent.mock.calls.length);
    open(doc(p('a')), { onEmptyBackspace });
    editor.commands.deleteRange({ from: 1, to: 2 });
    press('Backspace');
    vi.advanceTimersByTime(0);
    expect(onEmptyBackspace).toHaveReturnedWith(1);
  });
});

describe('pasting', () => {
  const event = new Event('paste') as ClipboardEvent;
  const item = (level: number, marker: string, content: string) =>
    `<p class=MsoListParagraph style='text-indent:-18pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span style='font-family:Symbol'><span style='mso-list:Ignore'>${marker}<span>&nbsp; </span></span></span><![endif]>${content}<o:p></o:p></p>`;

  it.each([
    [
      'the tick boxes of a word processor',
      '<p>a</p>\n<p><w:Sdt CheckBox="t"><span>☐</span></w:Sdt> b</p>\n<p><w:Sdt CheckBox="t"><span>☒</span></w:Sdt> c</p><p>☒ d ☐ e</p>',
      '<p>a</p><ul><li><p>b</p></li><li><p>c</p></li></ul><p>☒ d ☐ e</p>',
    ],
    [
      'the lists of a word processor',
      `<p>a</p>${item(1, '·', 'b')}${item(2, 'o', 'c')}${item(1, '·', '<b>d</b>')}<p>e</p>${item(1, '1.', 'f')}`,
      '<p>a</p><ul><li><p>b</p><ul><li><p>c</p></li></ul></li><li><p><strong>d</strong></p></li></ul><p>e</p><ol><li><p>f</p></li></ol>',
    ],
    [
      'the kinds of lists that follow one another',
      `${item(1, '·', 'a')}${item(1, '1.', 'b')}${item(2, '·', 'c')}${item(1, '2.', 'd')}`,
      '<ul><li><p>a</p></li></ul><ol><li><p>b</p><ul><li><p>c</p></li></ul></li><li><p>d</p></li></ol>',
    ],
    [
      'an empty line between paragraphs',
      '<b style="font-weight:normal"><p>a</p><br><p>b<br>c</p></b>',
      '<p>a</p><p></p><p>b<br>c</p>',
    ],
    [
      'the rows of a table',
      '<table>\n<tr><th>a</th><th>b</th></tr>\n<tr><td><p>c</p>\n<p><i>d</i></p></td><td>e</td></tr></table>',
      '<p><strong>a</strong>\t<strong>b</strong></p><p>c <em>d</em>\te</p>',
    ],
    [
      'the empty lines of a mail',
      '<div dir="ltr">a<div><br></div><div>b</div><p>&nbsp;</p><div><span>c</span><br></div></div>',
      '<p>a</p><p></p><p>b</p><p></p><p>c</p>',
    ],
    [
      'code from a program editor',
      '<div style="font-family: Menlo, monospace; white-space: pre;"><div><span>if</span> (a) {</div><div>  b();</div><br><div>}</div></div><pre><code>c\n</code></pre>',
      '<pre><code>if (a) {\n  b();\n\n}</code></pre><pre><code>c</code></pre>',
    ],
    [
      'a word from a program editor',
      '<div style="font-family: Menlo, monospace; white-space: pre;"><div><span>if</span></div></div>',
      '<p>if</p>',
    ],
    [
      'the words of a page without its buttons',
      '<ul><li><h3>a</h3>b<button>Copy</button></li></ul><p><a href="https://a.example"><span style="text-decoration: underline">c</span></a> <kbd>d</kbd></p>',
      '<ul><li><p><strong>a</strong></p><p>b</p></li></ul><p><a>c</a> <code>d</code></p>',
    ],
    [
      'boxes that are written out',
      '<ul><li>[ ]  a</li><li>[x] <b>b</b></li></ul>',
      '<ul><li><p>a</p></li><li><p><strong>b</strong></p></li></ul>',
    ],
    ['markers in code', '<p><code>__a__</code> **b**</p>', '<p><code>__a__</code> <strong>b</strong></p>'],
    [
      'marked words',
      '<p><span style="background:yellow;mso-highlight:yellow">a</span><span style="background-color: rgb(255, 255, 0)">b</span> <span style="background-color: rgb(250, 250, 250)">c</span></p>',
      '<p><mark>ab</mark> c</p>',
    ],
    [
      'a list in a quote, and a passage under its line',
      '<blockquote><ul><li>a</li></ul></blockquote><details><summary>b</summary>c</details>',
      '<ul><li><p>a</p></li></ul><p>b</p><p>c</p>',
    ],
    [
      'the blanks around copied words',
      '<span style="color: black"><span>&nbsp;</span>a</span><span style="color: black"><span>&nbsp;</span></span><b>b<span class="Apple-converted-space">&nbsp;</span></b>\n',
      '<p> a <strong>b </strong></p>',
    ],
    ['the blanks around words that were copied in Firefox', ' a <b>b</b> c ', '<p> a <strong>b</strong> c </p>'],
    [
      'the same on Windows',
      '<html><body>\n<!--StartFragment--> a <b>b</b> c <!--EndFragment-->\n</body>\n</html>',
      '<p> a <strong>b</strong> c </p>',
    ],
    [
      'what a table only lays out',
      '<table><tr><td><h1>a</h1><p>b</p></td><td>c</td></tr></table>',
      '<h1>a</h1><p>b</p><p>c</p>',
    ],
    [
      'loose words above blocks that stand on lines of their own',
      '<i>a</i> | b\n<h1>c</h1>\n<p>d</p>\n<ul>\n<li>e</li>\n</ul>\n<p>f</p>',
      '<p><em>a</em> | b</p><h1>c</h1><p>d</p><ul><li><p>e</p></li></ul><p>f</p>',
    ],
    [
      'raised and lowered numbers',
      '<p>1<sup>1</sup>/<sub>2</sub> km<sup>2</sup>, 10<sup>-12</sup> H<sub>2</sub>O, 5<sup>th</sup></p>',
      '<p>1¹/₂ km², 10⁻¹² H₂O, 5th</p>',
    ],
    [
      'emoji that are pictures',
      `<p><img alt="1️⃣" src="a.png"> a <img alt="👍🏽" src="b.png"> <img alt="🇳🇴" src="c.png"><img alt="${'👍'.repeat(1e5)}a" src="d.png"></p>`,
      '<p>1️⃣ a 👍🏽 🇳🇴</p>',
    ],
  ])('takes over %s', (_name, html, shape) => {
    open(doc(p()));
    editor.view.pasteHTML(html, event);
    expect(getShape()).toBe(shape);
  });

  it.each([
    ['- a\n- b', [p('see|'), p('c')], '<p>see</p><ul><li><p>a</p></li><li><p>b!</p></li></ul><p>c</p>'],
    ['- a\n- b', [ul(li(p('see |')))], '<ul><li><p>see a</p></li><li><p>b!</p></li></ul>'],
    ['a\n\nb', [ul(li(p('|')))], '<ul><li><p>a</p></li><li><p>b!</p></li></ul>'],
    ['\ta', [p('|')], '<p>    a!</p>'],
    ['1. a\n2. b', [ul(li(p('see|')))], '<ul><li><p>see</p><ol><li><p>a</p></li><li><p>b!</p></li></ol></li></ul>'],
    ['J. Smith', [p('by |')], '<p>by J. Smith!</p>'],
    [
      '3. May\n7. May',
      [ul(li(p('on |')), li(p('c')))],
      '<ul><li><p>on 3. May</p></li><li><p>7. May!</p></li><li><p>c</p></li></ul>',
    ],
    [
      '3. May\n7. May\n8. May',
      [p('on | noon')],
      '<p>on </p><ol><li><p>May</p></li></ol><ol><li><p>May</p></li><li><p>May! noon</p></li></ol>',
    ],
    ['`__a__` **b**', [p('|')], '<p><code>__a__</code> <strong>b!</strong></p>'],
    ['# a\n\n\\*b\\* `` `c` ``', [p('|')], '<h1>a</h1><p>*b* <code>`c`!</code></p>'],
  ])('pastes the plain text %j where it belongs', (pasted, blocks, shape) => {
    openSelected(...blocks);
    const clipboardData = { getData: (type: string) => (type === 'text/plain' ? pasted : '') };
    editor.view.dom.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
    editor.commands.insertContent('!');
    expect(getShape()).toBe(shape);
  });

  const pasteText = (pasted: string) => {
    const clipboardData = { getData: (type: string) => (type === 'text/plain' ? pasted : '') };
    editor.view.pasteText(pasted, Object.assign(new Event('paste'), { clipboardData }) as unknown as ClipboardEvent);
  };

  it.each([
    ['an address', 'https://b.example/x ', '<p>see <a>here</a>!</p>'],
    ['an address without its scheme', 'example.com/x', '<p>see <a>here</a>!</p>'],
    ['a name', 'node.js', '<p>see node.js!</p>'],
    ['an address among words', 'b https://b.example/x', '<p>see b https://b.example/x!</p>'],
  ])('pastes %s over selected words, and writes on behind it', (_name, pasted, shape) => {
    openSelected(p('see |here|'));
    pasteText(pasted);
    typeText(editor, '!');
    expect(getShape()).toBe(shape);
  });

  it('puts an address in the place of several lines', () => {
    open(doc(p('a'), p('b')));
    editor.commands.selectAll();
    pasteText('https://b.example/x');
    expect(getShape()).toBe('<p>https://b.example/x</p>');
  });

  it('is undone without the words that were typed just before', () => {
    openSelected(p('|'));
    typeText(editor, 'ab');
    const clipboardData = { getData: (type: string) => (type === 'text/plain' ? 'c' : '') };
    editor.view.dom.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
    expect(getShape()).toBe('<p>abc</p>');
    editor.commands.undo();
    expect(getShape()).toBe('<p>ab</p>');
  });

  it('goes on with the number of an interrupted list', () => {
    open(doc(p()));
    editor.view.pasteHTML(item(1, '3.', 'a') + item(1, '4.', 'b'), event);
    expect(editor.state.doc.firstChild?.attrs.start).toBe(3);
  });

  it.each([
    ['all of another text', '<h1 data-pm-slice="0 0 []">b</h1>', p('a| c'), '<p>ab c</p>'],
    [
      'a word out of a list',
      '<p data-pm-slice="1 1 [&quot;bulletList&quot;,{},&quot;listItem&quot;,{}]">b</p>',
      p('|c'),
      '<p>bc</p>',
    ],
  ])('pastes %s into the line with the caret, which keeps its kind', (_name, html, line, shape) => {
    openSelected(line);
    editor.view.pasteHTML(html, event);
    expect(getShape()).toBe(shape);
  });

  it('pastes all of another text below the words at the caret when it has several lines', () => {
    openSelected(p('a|'));
    editor.view.pasteHTML('<p data-pm-slice="0 0 []">b<br>c</p>', event);
    expect(getShape()).toBe('<p>a</p><p>b<br>c</p>');
  });

  it('writes on behind all of another text that is pasted above a line', () => {
    openSelected(p('|'), p('c'));
    editor.view.pasteHTML('<p data-pm-slice="0 0 []">a</p><p>b</p>', event);
    typeText(editor, '!');
    expect(getShape()).toBe('<p>a</p><p>b!</p><p>c</p>');
  });

  it('pastes a heading in the place of a whole item', () => {
    openSelected(ul(li(p('|a|'))));
    editor.view.pasteHTML('<h1>b</h1>', event);
    expect(getShape()).toBe('<h1>b</h1>');
  });

  it('leaves a heading that is dragged to an empty line a heading', () => {
    openSelected(h1('|a b|'));
    const { view } = editor;
    const slice = view.state.selection.content();
    view.dragging = { slice, move: true };
    const dropped = view.someProp('transformPasted', (transform) => transform(slice, view, false));
    expect(dropped?.content.firstChild?.type.name).toBe('heading');
  });

  it.each([
    ['some words of a heading', h1('a |b|'), '<p>b</p>'],
    ['some words of a list', ul(li(p('|a| b'))), '<p>a</p>'],
    ['a whole heading', h1('|a b|'), '<h1>a b</h1>'],
  ])('copies %s into an empty text', (_name, copied, shape) => {
    openSelected(copied);
    const { dom } = editor.view.serializeForClipboard(editor.state.selection.content());
    editor.destroy();
    open(doc(p()));
    editor.view.pasteHTML(dom.innerHTML, event);
    expect(getShape()).toBe(shape);
  });

  it('keeps the look of an empty line that was copied here', () => {
    open(doc(p()));
    editor.view.pasteHTML('<p style="text-align: center" data-pm-slice="0 0 []"></p><p>a</p>', event);
    expect(editor.state.doc.firstChild?.attrs.textAlign).toBe('center');
  });

  it('keeps every line of a plain text, and joins onto the line with the caret', () => {
    openSelected(p('a|'));
    editor.view.pasteText('b\r\n\n  c <i>', event);
    expect(getShape()).toBe('<p>ab</p><p></p><p>  c &lt;i&gt;</p>');
  });
});

it('is copied as plain text with one line break between blocks, and with the empty lines of its code', () => {
  openSelected(p('a|b', { type: 'hardBreak' }), p(), ul(li(p('c'))), code('d\n\ne'), p('f|g'));
  const { text: copied } = editor.view.serializeForClipboard(editor.state.selection.content());
  expect(copied).toBe('b\nc\nd\n\ne\nf');
});

describe('saving', () => {
  beforeEach(() => open(doc(p())));

  it.each<[string, () => void, number]>([
    ['not within a pause', () => vi.advanceTimersByTime(4999), 0],
    ['after a pause', () => vi.advanceTimersByTime(5000), 1],
    ['not between two quick keys', () => typeText(editor, `${'b'.repeat(79)}\n`), 0],
    ['soon after the 80th change', () => typeText(editor, 'b'.repeat(79)) ?? vi.advanceTimersByTime(250), 1],
    ['soon after a block was added', () => press('Enter') ?? vi.advanceTimersByTime(250), 1],
    ['in the midst of quick keys that never end', () => typeText(editor, 'b'.repeat(159)), 1],
    ['on blur', () => editor.view.dom.dispatchEvent(new FocusEvent('blur')), 1],
    ['before the page unloads', () => window.dispatchEvent(new Event('beforeunload')), 1],
    ['when the editor goes', () => editor.destroy(), 1],
    ['not what was taken back', () => editor.chain().undo().run() && editor.destroy(), 0],
    [
      'not what came from the store',
      () => editor.commands.syncFromExternalStore(doc(p('x'), p('y'))) && editor.destroy(),
      0,
    ],
  ])('%s', (_name, act, saves) => {
    typeText(editor, 'a');
    act();
    expect(saveContent).toHaveBeenCalledTimes(saves);
  });

  it('includes a change of the same chain, under its transaction id', () => {
    editor.chain().insertContent('a').flushPendingUpdate({ transactionId: 7 }).run();
    expect(saveContent).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: 'doc' }), 7);
  });
});

it('is no longer the active editor from the moment it goes, when an undo may come before the next report', () => {
  open(doc(p('a')));
  const nodeEditorStore = configureTiptapEditorStore();
  nodeEditorStore.dispatch(setActiveTiptapEditor(editor));
  const save = () => createAppStore([createThunkMiddleware({ nodeEditorStore })]).dispatch(saveActiveEditor());
  expect(save).not.toThrow();
  editor.destroy();
  expect(save).not.toThrow();
});

it.each([
  [
    'splits the paragraph',
    [p('Oak and as|')],
    [p('Oak'), p(' and ash')],
    '<p>Oak</p><p> and ash!</p>',
    '<p>Oak</p><p> and as</p>',
  ],
  ['joins it with the one before', [p('Oak'), p('as|')], [p('Oakash')], '<p>Oakash!</p>', '<p>Oakas</p>'],
  [
    'splits the item',
    [ul(li(p('Oak as|')), li(p('Elm')))],
    [ul(li(p('Oak')), li(p(' ash')), li(p('Elm')))],
    '<ul><li><p>Oak</p></li><li><p> ash!</p></li><li><p>Elm</p></li></ul>',
    '<ul><li><p>Oak</p></li><li><p> as</p></li><li><p>Elm</p></li></ul>',
  ],
])('keeps the caret and the undo at their words when somebody %s', (_name, blocks, stored, typed, undone) => {
  openSelected(...blocks);
  typeText(editor, 'h');
  editor.commands.syncFromExternalStore(doc(...stored));
  typeText(editor, '!');
  expect(getShape()).toBe(typed);
  editor.commands.undo();
  expect(getShape()).toBe(undone);
});

it.each<[string, () => void, string[]]>([
  ['deleted words', () => editor.chain().selectAll().deleteSelection().run(), ['<p></p>', '<p>ab</p>']],
  ['a heading', () => editor.commands.toggleHeading({ level: 1 }), ['<h1>ab</h1>', '<p>ab</p>']],
  ['a list', () => editor.commands.toggleBulletList(), ['<ul><li><p>ab</p></li></ul>', '<p>ab</p>']],
  ['words that are typed over', () => void editor.commands.selectAll(), ['<p>ab</p>']],
])('undoes %s without what was typed just before or after', (_name, change, shapes) => {
  open(doc(p()));
  typeText(editor, 'ab');
  change();
  typeText(editor, 'cd');
  for (const shape of shapes) {
    editor.commands.undo();
    expect(getShape()).toBe(shape);
  }
});

it('undoes a mistyped emoji and line break with the typing', () => {
  const emoji = '👩‍🌾';
  open(doc(p()));
  typeText(editor, 'ab\n');
  editor.commands.insertContent(emoji);
  const end = editor.state.selection.to;
  editor.commands.deleteRange({ from: end - emoji.length, to: end });
  press('Backspace');
  typeText(editor, 'c');
  expect(getShape()).toBe('<p>abc</p>');
  editor.commands.undo();
  expect(getShape()).toBe('<p></p>');
});

it('undoes a typed shortcut alone, and saves it with its words', () => {
  open(doc(p()));
  typeText(editor, '- a');
  editor.commands.undo();
  expect(getShape()).toBe('<ul><li><p></p></li></ul>');
  expect(saveContent).not.toHaveBeenCalled();
});

it('undoes its own words only, though a sentence like them has come in before them', () => {
  openSelected(p('to arrive.|'));
  typeText(editor, ' Call the printer.');
  editor.commands.flushPendingUpdate();
  const [saved] = saveContent.mock.lastCall ?? [];
  const { root, runs } = saved.origin;
  const [old, own] = runs;
  const stored = doc(p('to arrive. Call the plumber. Call the printer.'));
  editor.commands.syncFromExternalStore(withOrigin(stored, root, [old, ['others', 0, 18], own]));
  editor.commands.undo();
  expect(getShape()).toBe('<p>to arrive. Call the plumber.</p>');
  editor.commands.redo();
  expect(getShape()).toBe('<p>to arrive. Call the plumber. Call the printer.</p>');
});

it.each<[string, () => void, unknown[]]>([
  ['what is typed and taken back', () => typeText(editor, 'xy') ?? editor.commands.undo(), [['old', 0, 9]]],
  ['a word in the middle', () => editor.commands.insertContentAt(4, 'x'), [['old', 0, 3], 1, ['old', 3, 6]]],
  [
    'a removed stretch over two lines',
    () => editor.commands.deleteRange({ from: 3, to: 9 }),
    [
      ['old', 0, 2],
      ['old', 6, 3],
    ],
  ],
  ['a list of the same lines', () => editor.chain().selectAll().toggleBulletList().run(), [['old', 0, 9]]],
  ['a heading', () => editor.commands.setNode('heading', { level: 1 }), [['old', 0, 9]]],
])('says where the characters come from after %s', (_name, act, expected) => {
  openSelected(p('oaks|'), p('bcdef'));
  const before = withOrigin(editor.getJSON() as JsonContent, 'root', [['old', 0, 9]]);
  editor.commands.syncFromExternalStore(before);
  act();
  const { origin } = editor.storage.externalStoreSynchroniser.readContent(editor.state.tr);
  expect(origin?.runs.map((run) => (run[0] === 'old' ? run : run[2]))).toEqual(expected);
});

it('makes one word of the same correction by two people, which either can take back', () => {
  const before = withOrigin(doc(p('Plant teh oak')), 'root', [['old', 0, 13]]);
  const [own, others] = [
    () => editor.chain().deleteRange({ from: 8, to: 10 }).insertContentAt(8, 'he').run(),
    () => editor.chain().insertContentAt({ from: 7, to: 11 }, 'the ').insertContentAt(14, ' tree').run(),
  ].map((correct) => {
    open(before);
    correct();
    return editor.storage.externalStoreSynchroniser.readContent(editor.state.tr);
  });
  const merged = mergeTexts(before, own, others);
  const undone = mergeTexts(own, before, merged, { isSeen: true, isReplay: true });
  const redone = mergeTexts(before, own, undone, { isSeen: true, isReplay: true });
  expect([merged, undone, redone].map(getEditorJsonText)).toEqual([
    'Plant the oak tree',
    'Plant teh oak tree',
    'Plant the oak tree',
  ]);
});

it.each([
  ['part of a line', [p('a|bc|d')], '<p>bc</p>', '<p>ad</p>'],
  ['a whole paragraph', [p('a'), h1('|b|'), p('c')], '<h1>b</h1>', '<p>a</p><p>c</p>'],
  ['what lies between two block ends', [p('a|'), p('b'), p('|c')], '<p>b</p>', '<p>a</p><p>c</p>'],
  ['no empty lines around a text', [p('a|'), p(), p('b'), p(), p('|c')], '<p>b</p>', '<p>a</p><p>c</p>'],
  ['a whole list', [p('a'), ul(li(p('|b')), li(p('c|')))], '<ul><li><p>b</p></li><li><p>c</p></li></ul>', '<p>a</p>'],
  [
    'some items of a list',
    [ul(li(p('a')), li(p('|b')), li(p('c|')))],
    '<ul><li><p>b</p></li><li><p>c</p></li></ul>',
    '<ul><li><p>a</p></li></ul>',
  ],
  ['a nested item', [ul(li(p('a'), ol(li(p('|b|')))))], '<ol><li><p>b</p></li></ol>', '<ul><li><p>a</p></li></ul>'],
  ['everything', [p('|a|')], '<p>a</p>', '<p></p>'],
])('clips %s', (_name, blocks, clippedShape, remainingShape) => {
  openSelected(...blocks);
  const { clippedText, remaining } = splitOffSelection(editor.state);
  const shapes = [clippedText, remaining].map(
    (content) => editor.commands.syncFromExternalStore(content) && getShape(),
  );
  expect(shapes).toEqual([clippedShape, remainingShape]);
});

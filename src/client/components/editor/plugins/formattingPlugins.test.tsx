import { ContentState, EditorState } from 'draft-js';
import { describe, expect, it, vi } from 'vitest';
import { KEY_CODES } from '#client/utils/keyboard/keyConstants.ts';
import { getSelectionStateForContent } from '../customRichUtils/selection.ts';
import { RICH_TEXT_PLUGINS, SIMPLE_TEXT_PLUGINS } from '../editorPlugins.ts';
import { addMention, findMentionSearch } from './mentions/mentionEdits.ts';
import { readPastedLines } from './taskShortcuts/taskTextEdits.ts';
import { createPluginBench, describeContent } from './testing/pluginBench.ts';

function typed(keys: string, plugins = RICH_TEXT_PLUGINS) {
  const bench = createPluginBench(plugins);
  bench.type(keys);
  return bench;
}

describe('typing', () => {
  it.each([
    ['# a\n### b\n> c', ['header-one:a', 'header-two:b', 'blockquote:c']],
    ['+ a\n1. b', ['unordered-list-item:a', 'ordered-list-item:b']],
    ['2. a', ['2. a']],
    ['# - a', ['header-one:- a']],
    ['# \ba\n# \b\b', ['# a', '#']],
    ['[X] a\n[] b\n[y] c', ['checklist:checked:a', 'checklist:b', 'checklist:[y] c']],
    ['*a* _b_ ~c~ `d` e', ['a b c d e | BOLD(a) | ITALIC(b) | STRIKETHROUGH(c) | CODE(d)']],
    ['==a== =b=', ['a =b= | BG-green(a)']],
    ['snake_case_name 2 * 3 * 4', ['snake_case_name 2 * 3 * 4']],
    ['`a`\n*b*', ['a | CODE(a)', 'b | BOLD(b)']],
    ['[a b](x.com "title") c', ['a b c | x.com(a b)']],
    ['```if (a) {\nb\n}\n\nc', ['code-block:if (a) {\n    b\n}', 'c']],
    ['```a(\nb(\n)', ['code-block:a(\n    b(\n    )']],
    ['```a\n      \bb\n\b   \bc', ['code-block:a\n    b\n  c']],
    ['```list[i](x) *p* __init__\n[] a\n```b', ['code-block:list[i](x) *p* __init__\n[] a', 'b']],
    ['```[] a', ['code-block:[] a']],
  ])('%j', (keys, expected) => {
    expect(typed(keys).read()).toEqual(expected);
  });

  it('converts only inline markdown in a caption', () => {
    expect(typed('# *a*', SIMPLE_TEXT_PLUGINS).read()).toEqual(['# a | BOLD(a)']);
  });

  it('leaves inline code with a second space', () => {
    const bench = typed('`a`');
    bench.select(1);
    bench.type('*b*  c');
    expect(bench.read()).toEqual(['a*b* c | CODE(a*b*)']);
  });

  it.each(['# ', 'a *b*', '[a](x.com)', '```'])('shows %j as typed after one undo', (keys) => {
    const bench = typed(keys);
    bench.undo();
    expect(bench.read()).toEqual([keys]);
  });
});

describe('shortcuts', () => {
  it.each(['[] a\nb\nc', '- a\nb\nc'])('nests the items of %j, one level below the one above at most', (keys) => {
    const bench = typed(keys);
    const getDepths = () =>
      bench.editor
        .getEditorState()
        .getCurrentContent()
        .getBlocksAsArray()
        .map((block) => block.getDepth());
    const pressTab = (shiftKey = false) => bench.press({ key: 'Tab', keyCode: KEY_CODES.TAB, shiftKey });

    pressTab();
    pressTab();
    expect(getDepths()).toEqual([0, 0, 1]);
    bench.type('\nd');
    pressTab();
    expect(getDepths()).toEqual([0, 0, 1, 2]);
    pressTab(true);
    pressTab(true);
    expect(getDepths()).toEqual([0, 0, 1, 0]);
  });

  const PERIOD = { keyCode: KEY_CODES.PERIOD, ctrlKey: true };

  it('goes through the highlights and ends without one', () => {
    const bench = typed('a');
    bench.select(0, 1);
    const seen = Array.from({ length: 6 }, () => {
      bench.press({ keyCode: KEY_CODES.J, ctrlKey: true });
      return bench.read()[0];
    });
    expect(seen).toEqual([...['green', 'orange', 'pink', 'blue', 'grey'].map((color) => `a | BG-${color}(a)`), 'a']);
  });

  it('makes inline code of a part of a line, and one code block of several lines in one undo step', () => {
    const bench = typed('ab\nc\td');
    bench.select(0, 1);
    bench.press(PERIOD);
    const withInlineCode = bench.read();
    expect(withInlineCode).toEqual(['ab', 'c\td | CODE(c)']);

    const state = bench.editor.getEditorState();
    bench.editor.setEditorState(
      EditorState.forceSelection(state, getSelectionStateForContent(state.getCurrentContent())),
    );
    bench.press(PERIOD);
    expect(bench.read()).toEqual(['code-block:ab\nc    d']);
    bench.undo();
    expect(bench.read()).toEqual(withInlineCode);
  });

  it('leaves a backslash that is typed with AltGr alone', () => {
    const bench = typed('a');
    bench.press({ keyCode: KEY_CODES.BACK_SLASH, ctrlKey: true, altKey: true });
    expect(bench.read()).toEqual(['a']);
    bench.press({ keyCode: KEY_CODES.BACK_SLASH, ctrlKey: true });
    expect(bench.read()).toEqual(['text-align-center:a']);
  });
});

describe('pasting', () => {
  it.each([
    ['see a.com or b.com', undefined, 'oak | https://a.com/(oak)'],
    ['shop', '<meta charset="utf-8"><a href="https://a.com/x">shop</a>', 'oak | https://a.com/x(oak)'],
    ['the shop', 'the <a href="https://a.com/x">shop</a>', 'oak'],
    ['shop', '<a href="javascript:alert(1)">shop</a>', 'oak'],
  ])('%j as %s over a word', (text, html, expected) => {
    const bench = typed('oak');
    bench.select(0, 3);
    bench.paste(text, html);
    expect(bench.read()).toEqual([expected]);
  });

  it.each([
    ['<h1>a<img src="https://a.com/" alt="x>y"></h1><p><b>b</b></p>', ['header-one:a', 'b | BOLD(b)']],
    ['<img src="https://a.com/">', ['']],
  ])('leaves the pictures of %s out', (html, expected) => {
    const bench = typed('');
    expect(bench.paste('', html)).toBe('handled');
    expect(bench.read()).toEqual(expected);
  });

  it('takes markdown over as what it stands for', () => {
    const bench = typed('');
    bench.paste('- a\n- **b**');
    expect(bench.read()).toEqual(['unordered-list-item:a', 'unordered-list-item:b | BOLD(b)']);
  });

  it('keeps code in its block, as plain text', () => {
    const bench = typed('```');
    bench.paste('a\r\n\tb', '<h1>a</h1><p>b</p>');
    expect(bench.read()).toEqual(['code-block:a\n    b']);
  });

  it.each([
    ['a\r\n\nb', '', ['a', 'b']],
    ['- a\n- [x] *b*', '', ['a', '✓b | ITALIC(b)']],
    [
      '',
      '<p></p><h1>a</h1><p><s>b</s></p><p><s>c</s>d<img src="https://a.com/">',
      ['a', '✓b', 'cd | STRIKETHROUGH(c)'],
    ],
    ['a', '<s>a</s>', ['a | STRIKETHROUGH(a)']],
  ])('reads %j and %j as to-dos', (text, html, expected) => {
    const lines = readPastedLines(text, html);
    expect(lines.map((line) => (line.isComplete ? '✓' : '') + describeContent(line.textContent))).toEqual(expected);
  });
});

describe('mentions', () => {
  it.each([
    ['a @Él', 'Él'],
    ['確認＠山', '山'],
    ['[a](x.com)@', ''],
    ['me@mi', undefined],
    ['@mi ', undefined],
    ['```@mi', undefined],
  ])('after %j searches for %j', (keys, query) => {
    expect(findMentionSearch(typed(keys).editor.getEditorState())?.query).toBe(query);
  });

  it('puts the name in place of the search, and punctuation in place of its space', () => {
    const { editor, type, read } = typed('Hi @mi');
    editor.setEditorState(addMention(editor.getEditorState(), { id: 'mira', name: 'Mira' }));
    type(', a !');
    expect(read()).toEqual(['Hi @Mira, a ! | mention(@Mira)']);
  });
});

it.each([
  ['a.com\n', true],
  ['#ff0000\n', true],
  ['[x] ', true],
  ['a.com b\n', false],
  ['# a.com\n', false],
  ['a\n[] ', false],
])('%j asks for another kind of element: %s', (keys, isAsked) => {
  const convertNote = vi.fn(() => true);
  createPluginBench(RICH_TEXT_PLUGINS, { convertNote }).type(keys);
  expect(convertNote).toHaveBeenCalledTimes(Number(isAsked));
});

it('keeps a colour that was stored as text', () => {
  const { editor, type, read } = createPluginBench(RICH_TEXT_PLUGINS, { convertNote: () => true });
  const stored = EditorState.createWithContent(ContentState.createFromText('#ff0000'));
  editor.setEditorState(EditorState.moveSelectionToEnd(stored));
  type('\nSun');
  expect(read()).toEqual(['#ff0000', 'Sun']);
});

import { type Editor, InputRule, Mark } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, PluginKey, type Transaction } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { findMatchingTextRanges } from '#common/documentEditor/documentUtils.ts';
import { JsonMarkType, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { findWebAndMailAddresses } from '#common/validation/webAddresses.ts';
import { getPastedUrlFromHtml } from '../getPastedUrlFromHtml.ts';
import { isAddress, toSafeLinkUrl } from '../linkUrls.ts';
import { AUTOLINK_EXCLUDED_MARKS, getAutolinkAttributes, LINK_ATTRIBUTES } from '../textMarkup.ts';
import { renderMark } from './drawnFromMarkup.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    link: {
      /** Keeps the address as it was typed. Fails for one that is not safe to open. */
      setLink: (attributes: { href: string }) => ReturnType;
      unsetLink: () => ReturnType;
    };
  }
}

function findAutolinkTextRanges(doc: Node) {
  const { marks, nodes } = doc.type.schema;
  const excludedMarks = AUTOLINK_EXCLUDED_MARKS.map((name) => marks[name]);
  return findMatchingTextRanges(doc, findWebAndMailAddresses, excludedMarks, [nodes[JsonNodeType.codeBlock]]);
}

const createAutolinks = (block: Node, start: number) =>
  findAutolinkTextRanges(block).map(({ from, to, text }) =>
    Decoration.inline(start + from, start + to, { nodeName: 'a', ...getAutolinkAttributes(text) }),
  );

/** After that many steps, as when a whole document becomes a list, a new search is cheaper than to follow them all. */
const MAX_FOLLOWED_STEPS = 100;

/** Reads the changed blocks only: a long text would else be searched whole for every key. */
function updateAutolinks({ before, doc, mapping }: Transaction, decorations: DecorationSet) {
  if (mapping.maps.length > MAX_FOLLOWED_STEPS) return DecorationSet.create(doc, createAutolinks(doc, 0));
  const start = before.content.findDiffStart(doc.content);
  const end = before.content.findDiffEnd(doc.content)?.b;
  let updated = decorations.map(mapping, doc);
  if (start === null || end === undefined) return updated;

  doc.nodesBetween(Math.min(start, end), Math.max(start, end), (block, position) => {
    if (!block.isTextblock) return true;
    const from = position + 1;
    const isOwn = (decoration: Decoration) => decoration.to > from && decoration.from < position + block.nodeSize - 1;
    const outdated = updated.find(from, position + block.nodeSize - 1).filter(isOwn);
    updated = updated.remove(outdated).add(doc, block.type.spec.code ? [] : createAutolinks(block, from));
    return false;
  });
  return updated;
}

/** Shows typed addresses as links. The stored text stays plain. */
const decorationAutolink = () =>
  new Plugin<DecorationSet>({
    key: new PluginKey('decorationAutolink'),
    state: {
      init: (_config, { doc }) => DecorationSet.create(doc, createAutolinks(doc, 0)),
      apply: (tr, decorations) => (tr.docChanged ? updateAutolinks(tr, decorations) : decorations),
    },
    props: {
      decorations(state) {
        return this.getState(state);
      },
    },
  });

/** An address that is pasted over selected words of a line becomes their link, behind which one writes on. */
export function pasteLink(editor: Editor, clipboardData: DataTransfer | null) {
  const text = clipboardData?.getData('text/plain').trim() ?? '';
  const { doc, selection } = editor.state;
  const { $from, $to, from, to } = selection;
  const words = doc.textBetween(from, to, '\n');
  if (!words || words.includes('\n') || $from.parent.type.spec.code || !text || /\s/.test(text)) return false;
  const copiedUrl = getPastedUrlFromHtml(clipboardData?.getData('text/html') ?? '');
  const href = copiedUrl ?? (isAddress(text) ? text : undefined);
  return !!href && editor.chain().setLink({ href }).setTextSelection($to.pos).run();
}

const pastedLinks = (editor: Editor) =>
  new Plugin({
    key: new PluginKey('pastedLinks'),
    props: { handlePaste: (_view, { clipboardData }) => pasteLink(editor, clipboardData) },
  });

/** A relative address means nothing away from the page that it was copied from. */
function readPastedUrl(anchor: HTMLElement) {
  const href = anchor.getAttribute('href') ?? '';
  return URL.canParse(href) ? toSafeLinkUrl(href) : undefined;
}

/** `[label](address "title")`. A bare word in the brackets is more likely code, as in `list[i](x)`. */
const markdownLinkInputRegex = /\[([^[\]]+)\]\((\S*[.:][^\s)]+)(?: "[^"]*")?\)$/;

const fixedAttribute = (value: string | null) => ({ default: value, parseHTML: () => value });

/** Clicks on links are handled by the text's view, alike with and without an editor. */
export const Hyperlink = Mark.create({
  name: JsonMarkType.link,
  priority: 1000,
  inclusive: false,
  keepOnSplit: false,
  addAttributes: () => ({
    href: { default: null, parseHTML: readPastedUrl },
    target: fixedAttribute(LINK_ATTRIBUTES.target),
    rel: fixedAttribute(LINK_ATTRIBUTES.rel),
    class: fixedAttribute(null),
  }),
  parseHTML: () => [{ tag: 'a[href]:not(.autolink)', getAttrs: (anchor) => (readPastedUrl(anchor) ? {} : false) }],
  renderHTML: renderMark,
  addCommands() {
    return {
      setLink:
        ({ href }) =>
        ({ commands }) =>
          !!toSafeLinkUrl(href) && commands.setMark(this.name, { href }),
      unsetLink:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name, { extendEmptyMarkRange: true }),
    };
  },
  addInputRules() {
    return [
      new InputRule({
        find: markdownLinkInputRegex,
        handler: ({ state: { tr, schema }, range, match: [, label, href] }) => {
          if (!toSafeLinkUrl(href)) return null;
          tr.replaceWith(range.from, range.to, schema.text(label, [this.type.create({ href })]));
          tr.removeStoredMark(this.type);
        },
      }),
    ];
  },
  addProseMirrorPlugins() {
    return [decorationAutolink(), pastedLinks(this.editor)];
  },
});

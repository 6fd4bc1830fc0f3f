import { Mark } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { findMatchingTextRanges } from '#common/documentEditor/documentUtils.ts';
import { JsonMarkType, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { URL_REGEX } from '#common/validation/validationConstants.ts';
import { isAutolinkText, toSafeLinkUrl } from '../linkUrls.ts';
import { AUTOLINK_EXCLUDED_MARKS, getAutolinkAttributes, LINK_ATTRIBUTES } from '../textMarkup.ts';
import { renderMark } from './drawnFromMarkup.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    link: {
      /** Fails for an address that is not safe to open. */
      setLink: (attributes: { href: string }) => ReturnType;
      unsetLink: () => ReturnType;
    };
  }
}

function findAutolinkTextRanges(doc: Node) {
  const { marks, nodes } = doc.type.schema;
  const excludedMarks = AUTOLINK_EXCLUDED_MARKS.map((name) => marks[name]);
  const ranges = findMatchingTextRanges(doc, URL_REGEX, excludedMarks, [nodes[JsonNodeType.codeBlock]]);
  return ranges.filter(({ text }) => isAutolinkText(text));
}

const decorateAutolinks = (doc: Node) =>
  DecorationSet.create(
    doc,
    findAutolinkTextRanges(doc).map(({ from, to, text }) =>
      Decoration.inline(from, to, { nodeName: 'a', ...getAutolinkAttributes(text) }),
    ),
  );

/** Shows typed addresses as links. The stored text stays plain. */
const decorationAutolink = () =>
  new Plugin<DecorationSet>({
    key: new PluginKey('decorationAutolink'),
    state: {
      init: (_config, { doc }) => decorateAutolinks(doc),
      apply: (tr, decorations) => (tr.docChanged ? decorateAutolinks(tr.doc) : decorations),
    },
    props: {
      decorations(state) {
        return this.getState(state);
      },
    },
  });

/** A relative address means nothing away from the page that it was copied from. */
function readPastedUrl(anchor: HTMLElement) {
  const href = anchor.getAttribute('href') ?? '';
  return URL.canParse(href) ? toSafeLinkUrl(href) : undefined;
}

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
        (attributes) =>
        ({ commands }) => {
          const href = toSafeLinkUrl(attributes.href);
          return !!href && commands.setMark(this.name, { href });
        },
      unsetLink:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name, { extendEmptyMarkRange: true }),
    };
  },
  addProseMirrorPlugins: () => [decorationAutolink()],
});

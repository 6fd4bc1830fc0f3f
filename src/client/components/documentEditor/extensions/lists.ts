import { type Editor, InputRule, wrappingInputRule } from '@tiptap/core';
import {
  BulletList as BaseBulletList,
  ListItem as BaseListItem,
  ListKeymap as BaseListKeymap,
  OrderedList as BaseOrderedList,
  TaskItem as BaseTaskItem,
  TaskList as BaseTaskList,
} from '@tiptap/extension-list';
import { Plugin } from '@tiptap/pm/state';
import { Decoration, DecorationSet, type EditorView } from '@tiptap/pm/view';
import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import { JsonNodeType, LIST_CONTAINER_TYPES } from '#common/documentEditor/jsonContent.ts';
import { startsFromRight } from '#common/utils/textDirection.ts';
import { wrapSelectionInList } from '../commands/listOperations.ts';
import { findClosestList } from '../listQueries.ts';
import { CHECKBOX_SELECTOR } from '../textMarkup.ts';
import { renderNode } from './drawnFromMarkup.ts';

const bulletInputRegex = /^\s*[-+*•]\s$/;

/** Some people go on writing the marker that began the list. It is taken away again. */
const repeatedMarkerInputRule = new InputRule({
  find: /^\s*(?:([-+*•])|\d+\.)\s$/,
  handler({ state: { selection, tr }, range, match }) {
    const { $from } = selection;
    const type = match[1] ? JsonNodeType.bulletList : JsonNodeType.orderedList;
    const isInItem = $from.depth > 2 && $from.index(-1) === 0 && $from.node(-2).type.name === type;
    if (!isInItem) return null;
    tr.delete(range.from, range.to);
  },
});

/** A new item begins on the side of the one before it. Its letters decide once it has some. */
const newItemDirection = () =>
  new Plugin({
    props: {
      decorations({ doc, selection: { $from } }) {
        if ($from.parent.content.size > 0 || !LIST_CONTAINER_TYPES.has($from.node(-2)?.type.name)) return null;
        const before = $from.node(-2).maybeChild($from.index(-2) - 1);
        if (!startsFromRight(before?.textContent ?? '')) return null;
        return DecorationSet.create(doc, [Decoration.node($from.before(-1), $from.after(-1), { class: 'from-right' })]);
      },
    },
  });

export const ListItem = BaseListItem.extend({
  renderHTML: renderNode,
  addInputRules: () => [repeatedMarkerInputRule],
  addProseMirrorPlugins: () => [newItemDirection()],
});

export const BulletList = BaseBulletList.extend({
  renderHTML: renderNode,
  addKeyboardShortcuts() {
    const toggle = () => this.editor.commands.toggleBulletList();
    return { 'Mod-Shift-8': toggle, 'Mod-Shift-u': toggle, 'Mod-Shift-U': toggle };
  },
  addInputRules() {
    return [wrappingInputRule({ find: bulletInputRegex, type: this.type })];
  },
});

export const OrderedList = BaseOrderedList.extend({
  addAttributes: () => ({ start: { default: 1, parseHTML: (list) => (list as HTMLOListElement).start } }),
  renderHTML: renderNode,
  addKeyboardShortcuts() {
    const toggle = () => this.editor.commands.toggleOrderedList();
    return { 'Mod-Shift-7': toggle, 'Mod-Shift-o': toggle, 'Mod-Shift-O': toggle };
  },
  // The framework's own would take a pasted "J. Smith" for an item, and drop the "J.".
  addProseMirrorPlugins: () => [],
});

/** Delete at the end of a line joins the next one, whichever list either is in. Elsewhere it deletes as usual. */
function joinNextLine({ editor: { state, commands } }: { editor: Editor }) {
  const { empty, $from } = state.selection;
  if (!empty) return false;
  // An empty line goes, and what follows it keeps its style.
  if ($from.depth === 1 && $from.parent.content.size === 0) return false;
  // Code is never joined: its line breaks would come along as plain characters.
  const next = state.doc.resolve($from.after()).nodeAfter;
  return ![$from.parent, next].some((block) => block?.type.spec.code) && commands.joinTextblockForward();
}

export const ListKeymap = BaseListKeymap.extend({
  addKeyboardShortcuts() {
    const inherited = this.parent?.() ?? {};
    return {
      ...inherited,
      Delete: joinNextLine,
      'Mod-Delete': joinNextLine,
      'Alt-Delete': joinNextLine,
      'Alt-Backspace': inherited.Backspace,
    };
  },
});

export const TaskList = BaseTaskList.extend({ renderHTML: renderNode, addKeyboardShortcuts: () => ({}) });

/** Markdown writes a bullet before the brackets, and people repeat it in each line. */
const taskItemInputRegex = /^\s*(?:[-+*•] )?\[([ x])?\]\s$/i;

const findCheckbox = ({ target }: Event) => (target instanceof Element ? target.closest(CHECKBOX_SELECTOR) : null);

function toggleItem(view: EditorView, checkbox: Element) {
  const $inItem = view.state.doc.resolve(view.posAtDOM(checkbox.nextElementSibling ?? checkbox, 0));
  view.dispatch(view.state.tr.setNodeAttribute($inItem.before(), 'checked', !$inItem.parent.attrs.checked));
}

/** In a read-only editor a click goes on to the text's view, which ticks the stored content. */
const checkboxClicks = () =>
  new Plugin({
    props: {
      handleDOMEvents: {
        mousedown(view, event) {
          if (view.editable && findCheckbox(event)) event.preventDefault();
        },
        click(view, event) {
          const checkbox = findCheckbox(event);
          if (!view.editable || !checkbox) return;
          event.stopPropagation();
          toggleItem(view, checkbox);
        },
      },
    },
  });

/** Brackets that are all of a note do not get this far: they turn the note into a to-do list. */
export const TaskItem = BaseTaskItem.extend({
  parseHTML() {
    const contentElement = (item: HTMLElement) => item.querySelector<HTMLElement>('.task-item-content') ?? item;
    return this.parent?.()?.map((rule) => ({ ...rule, contentElement }));
  },
  renderHTML: renderNode,
  addNodeView: null,
  addProseMirrorPlugins: () => [checkboxClicks()],
  addInputRules() {
    const getAttributes = (match: RegExpMatchArray) => ({ checked: match[1]?.toLowerCase() === 'x' });
    const { handler } = wrappingInputRule({ find: taskItemInputRegex, type: this.type, getAttributes });
    return [
      new InputRule({
        find: taskItemInputRegex,
        handler(props) {
          const { state, range, match } = props;
          const list = findClosestList(state.selection.$from)?.node;
          const isInChecklist = list?.type.name === JsonNodeType.taskList;
          if (!isInChecklist) sendFeatureEvent('Checklist', 'CHECKLIST');
          if (!list) return handler(props);

          // An item of another list leaves it for a checklist.
          const { tr, schema } = state;
          tr.delete(range.from, range.to);
          if (!isInChecklist) wrapSelectionInList(tr, schema.nodes[JsonNodeType.taskList]);
          tr.setNodeAttribute(tr.selection.$from.before(-1), 'checked', getAttributes(match).checked);
        },
      }),
    ];
  },
}).configure({ nested: true });

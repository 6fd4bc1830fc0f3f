// The few changes that are made to a text while it has no editor.

import { createInlineNodes } from './conversion/convertSimpleString.ts';
import { type JsonContent, type JsonNode, JsonNodeType } from './jsonContent.ts';
import type { RawContent } from './rawContent.ts';

/** The index counts all checklist items in reading order. */
export function toggleTaskItem(document: JsonContent, index: number): JsonContent {
  let seen = 0;
  const visit = (node: JsonNode): JsonNode => {
    if (node.type === JsonNodeType.taskItem && seen++ === index) {
      return { ...node, attrs: { ...node.attrs, checked: !node.attrs?.checked } };
    }
    return node.content ? { ...node, content: node.content.map(visit) } : node;
  };
  return { ...document, content: document.content.map(visit) };
}

export function toggleChecklistBlock(content: RawContent, index: number): RawContent {
  const item = content.blocks.filter(({ type }) => type === 'checklist')[index];
  const toggled = { ...item, data: { ...item.data, checked: !item.data?.checked } };
  return { ...content, blocks: content.blocks.map((block) => (block === item ? toggled : block)) };
}

/** Continues a last paragraph, and begins a new one after any other block. */
export function appendPlainText(document: JsonContent, text: string): JsonContent {
  const last = document.content.at(-1);
  const isContinued = last?.type === JsonNodeType.paragraph;
  const paragraph: JsonNode = isContinued ? last : { type: JsonNodeType.paragraph };
  const content = [...(paragraph.content ?? []), ...createInlineNodes(text)];
  return {
    ...document,
    content: [...document.content.slice(0, isContinued ? -1 : undefined), { ...paragraph, content }],
  };
}

import { DOMParser, type Node, type Schema } from '@tiptap/pm/model';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { withNodeKeys } from '#common/documentEditor/nodeKeys.ts';
import { renderTextHtml } from '../static/renderTextHtml.ts';

/**
 * Content that does not fit the schema would open as an empty document, and the first key would save that over it.
 * It is read from its markup instead, which keeps all that was on the screen.
 */
export function createEditableDocument(content: JsonContent, schema: Schema): Node {
  try {
    const doc = schema.nodeFromJSON(withNodeKeys(content));
    doc.check();
    return doc;
  } catch {
    const holder = document.createElement('div');
    holder.innerHTML = renderTextHtml(content);
    for (const filler of holder.querySelectorAll('.ProseMirror-trailingBreak')) filler.remove();
    return DOMParser.fromSchema(schema).parse(holder, { preserveWhitespace: true });
  }
}

import type { DOMOutputSpec, Mark, Node } from '@tiptap/pm/model';
import { MARK_MARKUP, NODE_MARKUP } from '../textMarkup.ts';

export const renderNode = ({ node }: { node: Node }): DOMOutputSpec =>
  NODE_MARKUP[node.type.name as keyof typeof NODE_MARKUP](node.attrs);

export const renderMark = ({ mark }: { mark: Mark }): DOMOutputSpec =>
  MARK_MARKUP[mark.type.name as keyof typeof MARK_MARKUP](mark.attrs);

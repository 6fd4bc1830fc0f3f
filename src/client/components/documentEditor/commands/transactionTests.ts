import { isHistoryTransaction } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';

type Transactions = readonly Transaction[];

export const isUndoRedo = (transactions: Transactions) => transactions.some(isHistoryTransaction);

/** The changed range of the new document, with what touches it: after a key, much less than a long text. */
export function getChangedRange(before: Node, { content }: Node) {
  const start = before.content.findDiffStart(content);
  const end = before.content.findDiffEnd(content)?.b;
  if (start === null || end === undefined) return { from: 0, to: 0 };
  return { from: Math.max(0, Math.min(start, end) - 1), to: Math.min(content.size, Math.max(start, end) + 1) };
}

/** Changes that cancel each other out are none. */
export const hasDocChanges = (transactions: Transactions) =>
  transactions.some(({ docChanged }) => docChanged) &&
  !transactions[0].before.eq(transactions[transactions.length - 1].doc);

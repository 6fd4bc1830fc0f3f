import { isHistoryTransaction } from '@tiptap/pm/history';
import type { Transaction } from '@tiptap/pm/state';

type Transactions = readonly Transaction[];

export const isUndoRedo = (transactions: Transactions) => transactions.some(isHistoryTransaction);

/** Changes that cancel each other out are none. */
export const hasDocChanges = (transactions: Transactions) =>
  transactions.some(({ docChanged }) => docChanged) &&
  !transactions[0].before.eq(transactions[transactions.length - 1].doc);

/** The kind of list in which an element is shown; not set on a canvas. The values also serve as class names. */
export const IN_LIST_MODE = {
  IN_LIST_COLUMN: 'in-list-column',
  IN_LIST_QUICK_NOTES: 'in-list-quick-notes',
  IN_LIST_UNSORTED_NOTES: 'in-list-unsorted-notes',
  IN_LIST_DOCUMENT_MODE: 'in-list-document-mode',
  IN_LIST_TRASH: 'in-list-trash',
} as const;
export type InListMode = (typeof IN_LIST_MODE)[keyof typeof IN_LIST_MODE];

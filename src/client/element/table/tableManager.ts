import type { TableContent } from '#common/table/tableTypes.ts';

/** What a tool asks of a table's view. All that changes the table goes through the store instead. */
type TableView = {
  addFormulaToCell: () => void;
  /** Opens the cell again that was being written until a tool saved and styled it. */
  resumeWriting: () => void;
  /** The given table is shown in place of the stored one until this is called without one. */
  setPreview: (table?: TableContent) => void;
};

const views = new Map<string, TableView>();

/** Answers the function that takes the view out again, unless a newer one has taken its place. */
export function addTableView(elementId: string, view: TableView) {
  views.set(elementId, view);
  return () => {
    if (views.get(elementId) === view) views.delete(elementId);
  };
}

export const getTableView = (elementId: string) => views.get(elementId);

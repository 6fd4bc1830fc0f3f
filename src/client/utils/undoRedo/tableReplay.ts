import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import type { TableEdit } from '#common/table/tableTypes.ts';

/** The undo or redo of a table's edit, laid over what others have done since. Empty when none of it is left. */
type TableReplay = (
  element: MaybeElement,
  update: ElementUpdate,
  edit: TableEdit,
  written: ReadonlySet<string>,
) => ElementUpdate[];

/** Filled in by the code that edits tables: that is loaded late, but before there is an edit to replay. */
export const tableReplay: { current?: TableReplay } = {};

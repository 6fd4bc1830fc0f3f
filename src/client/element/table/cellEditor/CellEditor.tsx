import { undoDepth } from '@tiptap/pm/history';
import { isEqual } from 'es-toolkit';
import { type MouseEvent, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { toJsonContent } from '#client/components/documentEditor/extensions/ExternalStoreSynchroniser.ts';
import { hasOwnHistory } from '#client/components/documentEditor/extensions/taskExtensions.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import { stringShouldFormatAsType } from '#common/table/cellTypes/tableInputGeneralUtils.ts';
import { mergeTables } from '#common/table/mergeTables.ts';
import { getTableSize, isFormula, isFormulaCell } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTypedValueText } from '#common/table/tableCellFormattingUtils.ts';
import { getBounds, toRange } from '#common/table/tableCellSelectionUtils.ts';
import { getCellDocument, withEditedDocument } from '#common/table/tableCellTextUtils.ts';
import { TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import { updateCells } from '#common/table/tableDataUtils.ts';
import { followCell } from '#common/table/tableLineIds.ts';
import type { CellCoords, TableCell, TableContent } from '#common/table/tableTypes.ts';
import { editElement } from '../../actions/elementEditActions.ts';
import { useDraft } from '../../drafts/useDraft.ts';
import { getIsCurrentlyEditingThisElement } from '../../editing/currentlyEditingSelector.ts';
import { getGridArea } from '../controls/CellArea.tsx';
import { getReplayAction } from '../controls/gridKeys.ts';
import { ARROW_STEPS, getColBelow, moveSelection, tabBack, tabOutOfCell } from '../controls/gridNavigation.ts';
import { followPointerOverCells } from '../controls/gridPointer.ts';
import { selectCells, setCellSelections, updateTableElement } from '../tableActions.ts';
import { getCellLook } from '../tableCellColors.ts';
import { getCellSelections, getInputSettings, getShownCells, getTable } from '../tableSelector.ts';
import { getCellText } from './cellEditorExtensions.ts';
import { DatePickerContainer } from './DatePickerContainer.tsx';
import { FormulaDropdown, useFunctionSuggestions } from './FormulaDropdown.tsx';
import { FormulaReferences } from './FormulaReferences.tsx';
import { readDraft, useCellEditor } from './useCellEditor.ts';
import './CellEditor.scss';

export type CellOpening = {
  /** The text that takes the place of the cell's value. */
  typed?: string;
  /** Where the caret was, counted from the end, when a tool styled the cell while it was being written. */
  caretFromEnd?: number;
  /** Whether the list offers all functions before a letter is typed. */
  listsFunctions?: boolean;
};

type CellEditorProps = CellOpening & {
  elementId: string;
  coords: CellCoords;
  gridRef: RefObject<Element | null>;
  /** Called when Enter or Tab led nowhere, as the table ends here. In a further row they would lead to this column. */
  onTableEnd?: (col: number) => void;
};

/** The open cell. It lives for one edit, which it saves however that ends, unless by Escape. */
export function CellEditor(props: CellEditorProps) {
  const { elementId: id, coords, typed, caretFromEnd, listsFunctions, gridRef, onTableEnd } = props;
  const isResumed = caretFromEnd !== undefined;
  const { dispatch, getState } = useAppStore();
  const table = useAppSelector((state) => getTable(state, id));
  const locale = useAppSelector(getCurrentUserLocale);
  const [opened] = useState(() => {
    const shown = getShownCells(getState(), id)[coords.row][coords.col];
    const content = getCellDocument(shown.cell, getTypedValueText(shown, locale));
    return { shown, content, textStyle: shown.cell.textStyle, typed, caretFromEnd };
  });
  /** Where the cell is in which state of the table; nothing once the edit is over. */
  const place = useRef<{ coords: CellCoords; table: TableContent } | undefined>({ coords, table });

  function close() {
    place.current = undefined;
    keptDraft.clearIfSaved();
    const isOpen = getIsCurrentlyEditingThisElement(getState(), { elementId: id, editorKey: TABLE_EDITOR_KEYS.CELL });
    if (isOpen) dispatch(editElement({ id, editorKey: TABLE_EDITOR_KEYS.GRID }));
  }

  /** Answers how the cell is to be written, and nothing when there is nothing to save. */
  function getWriting() {
    const doc = editorRef.current?.state.doc;
    if (!doc) return undefined;
    // The same text that is typed over the old one, and not undone, may now be read as a number or a date.
    const isTypedOver = typed !== undefined && !isLeftAsItWas();
    const isChanged = isTypedOver || !doc.eq(doc.type.schema.nodeFromJSON(opened.content));
    // A lone "=" is a formula that was not begun.
    if (!isChanged || getCellText(doc) === '=') return undefined;
    return (cell: TableCell) => withEditedDocument(cell, toJsonContent(doc), getInputSettings(getState()));
  }

  const keptDraft = useDraft(() => {
    const at = place.current;
    const write = at && getWriting();
    const edited = write && updateCells(at.table, [toRange(at.coords)], write);
    return edited && { kind: 'table', elementId: id, base: at.table, edited };
  });

  function save() {
    const at = place.current;
    if (!editorRef.current || !at) return;
    const write = getWriting();
    close();
    if (!write) return;

    const current = getTable(getState(), id);
    const target = followCell(at.table, current, at.coords);
    if (target) {
      const cells = [toRange(target)];
      const wasEmpty = !opened.shown.cell.value;
      // Behind the open cell somebody else may have filled it. The service lets that stand, as its user has not seen it.
      const base = updateCells(current, cells, (cell) => (wasEmpty && cell.value ? { ...cell, value: null } : cell));
      return dispatch(updateTableElement({ id, tableContent: updateCells(current, cells, write), base }));
    }

    // When somebody has removed the cell's row or column, it comes back, as it does when their edit and this one cross.
    const edited = updateCells(at.table, [toRange(at.coords)], write);
    dispatch(updateTableElement({ id, tableContent: mergeTables(at.table, edited, current) }));
  }

  /** Whether nothing was written since the cell was styled, or since undo took back what was typed over its value. */
  function isLeftAsItWas() {
    const editor = editorRef.current;
    return !!editor && (typed !== undefined || isResumed) && undoDepth(editor.state) === 0;
  }

  /** As in a spreadsheet, an arrow goes on to the next cell from a line that was typed over the old value. */
  function isLeavingByArrow({ key, shiftKey }: KeyboardEvent) {
    if (!editorRef.current || (typed === undefined && !isResumed) || shiftKey) return false;
    const { text, start, end } = readDraft(editorRef.current);
    if ((isFormula(text) && !isLeftAsItWas()) || text.includes('\n')) return false;
    return key === 'ArrowLeft' ? end === 0 : key !== 'ArrowRight' || start === text.length;
  }

  function goBelow() {
    const col = getColBelow(getState(), coords);
    const isLastRow = coords.row === getTableSize(table.data).row - 1;
    goOn(moveSelection(id, isLastRow ? {} : { row: 1, col: col - coords.col }), col);
  }

  function goOn(move: AppThunk, colBelow: number) {
    const before = getCellSelections(getState(), id);
    dispatch(move);
    if (isEqual(before, getCellSelections(getState(), id))) onTableEnd?.(colBelow);
  }

  /** The editor of a cell that was styled amid the writing, until more is written. */
  function getStyledEditor() {
    const editor = editorRef.current;
    return isResumed && editor && !hasOwnHistory(editor) ? editor : undefined;
  }

  /** Whoever has styled one cell may drag on from it, to style others as well. */
  function startSelecting({ button }: MouseEvent) {
    if (button !== 0 || !gridRef.current || !getStyledEditor()) return;
    const onEnter = (cell: CellCoords) => dispatch(selectCells(id, [toRange(coords, cell)]));
    followPointerOverCells(gridRef.current, coords, { onEnter });
  }

  function onKeyDown(event: KeyboardEvent) {
    const step = ARROW_STEPS[event.key];
    const styledEditor = getStyledEditor();
    // The undo keys are for the style.
    const replay = styledEditor && getReplayAction(id, event);
    // With no words marked there, the whole cell is copied: by the grid, which has the focus before the browser copies.
    if (styledEditor?.state.selection.empty && hasCommandModifier(event) && /^[cx]$/i.test(event.key)) close();
    if (suggestions.handleKey(event)) {
      // The list of functions has taken the key.
    } else if (replay) dispatch(replay);
    else if (event.key === 'Escape') close();
    else if (event.key === 'Tab' && event.shiftKey) dispatch(tabBack(id));
    else if (event.key === 'Tab') goOn(tabOutOfCell(id), 0);
    else if (step && isLeavingByArrow(event)) dispatch(moveSelection(id, step));
    else if (event.key !== 'Enter' || hasCommandModifier(event)) return false;
    else if (!event.shiftKey && !event.altKey) goBelow();
    event.stopPropagation();
    return true;
  }

  const handlers = useUpdatedRef({
    getTableSize: () => getTableSize(table.data),
    isAmount: (text: string) => !!stringShouldFormatAsType(text, getInputSettings(getState())),
    onKeyDown,
    onSave: save,
  });
  const { nodeRef, editorRef, draft } = useCellEditor(opened, handlers);
  const suggestions = useFunctionSuggestions(editorRef, draft, listsFunctions);
  useEffect(keptDraft.write, [keptDraft, draft]);

  // The editor follows its cell: somebody else may add, move or remove rows meanwhile.
  useLayoutEffect(() => {
    const at = place.current;
    if (!at || at.table === table) return;
    const moved = followCell(at.table, table, at.coords);
    if (!moved) return save();
    place.current = { coords: moved, table };
    if (!isEqual(moved, at.coords)) dispatch(setCellSelections(id, [toRange(moved)]));
  });

  const { cell, alignment, format } = opened.shown;
  const editor = editorRef.current;
  const holdsFormula = draft ? isFormula(draft.text) : isFormulaCell(cell);
  const look = getCellLook(cell, holdsFormula ? 'LEFT' : alignment);
  // A formula's references and a date's calendar take clicks, but here the next one is for another cell.
  const takesClicks = !isLeftAsItWas();

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard selects other cells once this one is left */}
      <div
        className={classNames('CellEditor TableCellEditor TableCell TiptapEditorContainer', look.className, {
          'first-row': coords.row === 0,
          'last-row': coords.row === table.data.length - 1,
        })}
        data-number={(format && !holdsFormula) || undefined}
        style={{ ...look.style, gridArea: getGridArea(getBounds(toRange(coords))) }}
        onMouseDown={startSelecting}
      >
        <div ref={nodeRef} />
      </div>
      {editor && draft && holdsFormula && takesClicks && (
        <FormulaReferences editor={editor} draft={draft} size={getTableSize(table.data)} gridRef={gridRef} />
      )}
      <FormulaDropdown {...suggestions} />
      {editor && draft && !holdsFormula && takesClicks && cell.type?.name === 'DATE_TIME' && (
        <DatePickerContainer editor={editor} text={draft.text} type={cell.type} />
      )}
    </>
  );
}

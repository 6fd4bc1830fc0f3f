import { isEqual } from 'es-toolkit';
import { type MouseEvent, type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { makeRoomBefore } from '#client/canvas/dnd/extendCanvas.ts';
import { useActiveTiptapEditorCallback } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { Toast } from '#client/structural/toast/Toast.tsx';
import { pressAgain } from '#client/utils/keyboard/contentEditable.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { markEventAsHandled } from '#client/utils/react/handledEvents.ts';
import { cancelIC, rIC } from '#client/utils/rIC.ts';
import { TABLE_CELL_TOOLS } from '#client/workspace/toolbar/config/toolDefinitions/toolbarTableToolConfig.ts';
import { useHoldGestureRecognizer } from '#client/workspace/touchGestures/useHoldGestureRecognizer.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { cellIsReadOnly } from '#common/table/cellTypes/tableCellTypeUtils.ts';
import { stringShouldFormatAsType } from '#common/table/cellTypes/tableInputGeneralUtils.ts';
import { getCellCoordsName } from '#common/table/formula/cellNames.ts';
import { isFormulaCell, readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import {
  getBounds,
  getCurrentRange,
  getEndCell,
  getStartCell,
  isInBounds,
  isSingleCellSelection,
  isWholeLines,
  toggleRange,
  toRange,
} from '#common/table/tableCellSelectionUtils.ts';
import { TABLE_EDITOR_KEYS, TABLE_MAX_COLUMN_COUNT, TABLE_MAX_ROW_COUNT } from '#common/table/tableConstants.ts';
import type { CellCoords, TableContent } from '#common/table/tableTypes.ts';
import { shallowEqual } from '#common/utils/equality.ts';
import type { ElementContainerProps } from '../../elementViewTypes.ts';
import { CellEditor, type CellOpening } from '../cellEditor/CellEditor.tsx';
import { editTablePart, selectCells } from '../tableActions.ts';
import { pasteCells } from '../tableClipboard.ts';
import { addTableView } from '../tableManager.ts';
import { toggleCheckboxes } from '../tableOperations.ts';
import { getCellSelections, getInputSettings, getShownCells } from '../tableSelector.ts';
import { CellSelection, NewRow } from './CellSelection.tsx';
import { GRID_INPUT_SELECTOR, GridInput } from './GridInput.tsx';
import { followPointerOverCells, getCellAtPoint, getCellNode } from './gridPointer.ts';
import { TableContextMenu } from './TableContextMenu.tsx';
import { TableHeaders } from './TableHeaders.tsx';
import { useNewRow } from './useNewRow.ts';
import './TableControls.scss';

type TableControlsProps = ElementContainerProps & {
  gridRef: RefObject<HTMLDivElement | null>;
  setPreview: (table?: TableContent) => void;
};

/** The room for the names of the columns and the numbers of the rows, in grid units. */
const HEADER_ROOM = 3;

const NOTICE_DURATION = 5000;
const TOO_LARGE = `A table can hold ${TABLE_MAX_ROW_COUNT} rows and ${TABLE_MAX_COLUMN_COUNT} columns. Nothing was pasted.`;
const CLIPBOARD_REFUSED = 'The browser keeps the clipboard from this menu. Please use the keyboard.';

function useNotice() {
  const [notice, setNotice] = useState<string>();
  useEffect(() => {
    const timer = notice ? setTimeout(() => setNotice(undefined), NOTICE_DURATION) : undefined;
    return () => clearTimeout(timer);
  }, [notice]);
  return [notice, setNotice] as const;
}

/** Everything that makes the one selected table a spreadsheet. It lies over the static cells, in their grid. */
export function TableControls(props: TableControlsProps) {
  const { elementId: id, element, gridSize, isEditing, currentEditorKey, gridRef, setPreview } = props;
  const { dispatch, getState } = useAppStore();
  const selections = useAppSelector((state) => getCellSelections(state, id), isEqual);
  const shownCells = useAppSelector((state) => getShownCells(state, id));
  const [opening, setOpening] = useState<CellOpening & { count: number }>({ count: 0 });
  const [menuPosition, setMenuPosition] = useState<Point>();
  const [notice, setNotice] = useNotice();

  // The cell tools load early: the next click selects a cell, and the toolbar is to have them ready.
  useEffect(() => {
    for (const { component } of TABLE_CELL_TOOLS) void component.preload();
  }, []);

  // A sample is read early: what the browser knows of a language loads slowly, and the first number would wait.
  const settings = useAppSelector(getInputSettings, shallowEqual);
  useEffect(() => {
    const request = rIC(() => stringShouldFormatAsType('1 a', settings));
    return () => cancelIC(request);
  }, [settings]);

  const hasGridFocus = currentEditorKey === TABLE_EDITOR_KEYS.GRID;
  const isCellOpen = currentEditorKey === TABLE_EDITOR_KEYS.CELL;
  const isActive = hasGridFocus || isCellOpen;
  const range = getCurrentRange(selections);
  const coords = getStartCell(range);
  const shown = shownCells[coords.row][coords.col];

  function openCell(next: CellOpening) {
    if (!isSingleCellSelection(selections)) return;
    dispatch(editTablePart(id, TABLE_EDITOR_KEYS.GRID));
    setOpening(({ count }) => ({ ...next, count: count + 1 }));
    dispatch(editTablePart(id, TABLE_EDITOR_KEYS.CELL));
  }

  const table = readTable(element);
  const { newCell, goToNewRow, addRowToTypeInto, takeKey } = useNewRow(id, table, coords, isActive);

  function handleOpenKey(typed?: string) {
    addRowToTypeInto();
    if (newCell || !cellIsReadOnly(shown.cell) || typed === '=') openCell({ typed });
    else if (!typed?.trim()) dispatch(toggleCheckboxes(id));
  }

  // Keys that were pressed before the table could take them. The open cell takes those for it, and hands back the rest.
  useLayoutEffect(() => {
    const isInGrid = () => !!document.activeElement?.matches(GRID_INPUT_SELECTOR);
    if (hasGridFocus) void typingBufferSingleton.replay((pressed) => pressAgain(pressed), isInGrid);
  }, [hasGridFocus]);

  const addFormulaToCell = useEffectEvent(() =>
    openCell(isFormulaCell(shown.cell) ? {} : { typed: '=', listsFunctions: true }),
  );

  /** `isCellOpen` is as last drawn: the tool has closed the cell since. */
  const resumeWriting = useActiveTiptapEditorCallback((editor) => {
    const { cell } = getShownCells(getState(), id)[coords.row][coords.col];
    // Typing opens an empty cell anyway, and an empty date would become today's.
    if (!editor || !isCellOpen || !cell.value || cellIsReadOnly(cell)) return;
    const { doc, selection } = editor.state;
    openCell({ caretFromEnd: doc.content.size - selection.head });
  });

  useEffect(() => {
    const removeView = addTableView(id, {
      addFormulaToCell: () => addFormulaToCell(),
      resumeWriting,
      setPreview,
    });
    return () => {
      removeView();
      setPreview(undefined);
    };
  }, [id, resumeWriting, setPreview]);

  // The keyboard may lead the selection out of sight.
  const end = getEndCell(range);
  const followsEnd = hasGridFocus && !isWholeLines(range, 'row') && !isWholeLines(range, 'col');
  useEffect(() => {
    const node = followsEnd && gridRef.current && getCellNode(gridRef.current, { row: end.row, col: end.col });
    if (!node) return;
    const reveal = () => void node.scrollIntoView?.({ block: 'nearest', inline: 'nearest' });
    if (!dispatch(makeRoomBefore(id, HEADER_ROOM))) return reveal();
    // The canvas has its new room only once it is drawn.
    const frame = requestAnimationFrame(reveal);
    return () => cancelAnimationFrame(frame);
  }, [dispatch, id, followsEnd, gridRef, end.row, end.col]);

  // Until the table is edited a press is the element's, so that it can be dragged; the click then selects a cell.
  function handleSurfacePress(press: MouseEvent) {
    const grid = gridRef.current;
    if (!grid || !isEditing) return;

    const pressed = getCellAtPoint(grid, press);
    if (press.button !== 0 && isActive && selections.some((each) => isInBounds(getBounds(each), pressed))) return;
    const start = press.shiftKey && isActive ? coords : pressed;
    const kept = hasCommandModifier(press) && isActive ? selections : [];
    const selectUpTo = (cell: CellCoords) => dispatch(selectCells(id, toggleRange(kept, toRange(start, cell))));
    selectUpTo(pressed);
    if (press.button === 0) followPointerOverCells(grid, pressed, { onEnter: selectUpTo });
  }

  function handleSurfaceClick(click: MouseEvent) {
    if (!gridRef.current || isEditing || click.shiftKey || hasCommandModifier(click)) return;
    click.stopPropagation();
    dispatch(selectCells(id, [toRange(getCellAtPoint(gridRef.current, click))]));
  }

  /** Events are kept from the element, which would end the editing. Those of popups keep the browser's own handling. */
  const keptEvents = isEditing && {
    onMouseDown(event: MouseEvent) {
      markEventAsHandled(event);
      const target = event.target as Element;
      if (!gridRef.current?.contains(target) || target.closest('.CellEditor')) return;
      event.preventDefault();
      gridRef.current.querySelector<HTMLElement>(GRID_INPUT_SELECTOR)?.focus({ preventScroll: true });
    },
    onClick: (event: MouseEvent) => event.stopPropagation(),
    onContextMenu(event: MouseEvent) {
      event.stopPropagation();
      if (!hasGridFocus) return;
      event.preventDefault();
      setMenuPosition({ x: event.clientX, y: event.clientY });
    },
  };

  useHoldGestureRecognizer(gridRef, ({ location }) => {
    if (!hasGridFocus || !gridRef.current) return false;
    const held = getCellAtPoint(gridRef.current, { clientX: location.x, clientY: location.y });
    if (!selections.some((each) => isInBounds(getBounds(each), held))) dispatch(selectCells(id, [toRange(held)]));
    setMenuPosition(location);
    return true;
  });

  const surfaceEvents = {
    onMouseDown: handleSurfacePress,
    onClick: handleSurfaceClick,
    onDoubleClick: () => hasGridFocus && !cellIsReadOnly(shown.cell) && openCell({}),
  };

  function paste(text: string) {
    dispatch(pasteCells(id, text, { below: newCell, onTooLarge: () => setNotice(TOO_LARGE) }));
  }
  const shownSelections = newCell ? [toRange(newCell)] : selections;
  const headerProps = { elementId: id, table, selections: shownSelections, gridSize, gridRef, setPreview };

  return (
    <div className="TableControls" {...keptEvents}>
      <div className="GridSurface HotTableCover" {...surfaceEvents} />
      {isActive && <TableHeaders {...headerProps} axis="col" />}
      {isActive && <TableHeaders {...headerProps} axis="row" />}
      {/* What comes and goes stands apart from the headers, which would all be styled anew each time. */}
      <div className="ActiveCells">
        {hasGridFocus && !newCell && <CellSelection elementId={id} selections={selections} gridRef={gridRef} />}
        {hasGridFocus && newCell && <NewRow {...newCell} />}
        {hasGridFocus && (
          <GridInput
            elementId={id}
            bounds={getBounds(toRange(newCell ? { ...newCell, row: newCell.row - 1 } : coords))}
            label={
              newCell ? `New cell ${getCellCoordsName(newCell)}` : `Cell ${getCellCoordsName(coords)}: ${shown.text}`
            }
            isInNewRow={!!newCell}
            onKey={takeKey}
            onOpenCell={handleOpenKey}
            onPaste={paste}
          />
        )}
        {isCellOpen && (
          <CellEditor
            key={opening.count}
            {...opening}
            elementId={id}
            coords={coords}
            gridRef={gridRef}
            onTableEnd={goToNewRow}
          />
        )}
      </div>
      {hasGridFocus && menuPosition && (
        <TableContextMenu
          elementId={id}
          position={menuPosition}
          onPaste={paste}
          onClipboardRefused={() => setNotice(CLIPBOARD_REFUSED)}
          onClose={() => setMenuPosition(undefined)}
        />
      )}
      {notice && <Toast role="status">{notice}</Toast>}
    </div>
  );
}

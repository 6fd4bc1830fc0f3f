import type { Editor } from '@tiptap/core';
import { uniqBy } from 'es-toolkit';
import type { MouseEvent, PointerEvent, RefObject } from 'react';
import { getIsTouchSelector } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { preventFling } from '#client/utils/dom/touchEventUtil.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { getCellRangeName } from '#common/table/formula/cellNames.ts';
import { getCellReferences } from '#common/table/formula/formulaReferences.ts';
import { getReferenceSlot } from '#common/table/formula/formulaTyping.ts';
import { toRange } from '#common/table/tableCellSelectionUtils.ts';
import type { CellCoords, CellSelectionRange } from '#common/table/tableTypes.ts';
import { CellArea } from '../controls/CellArea.tsx';
import { followPointerOverCells, getCellAtPoint } from '../controls/gridPointer.ts';
import { getReferenceClass, replaceCellText } from './cellEditorExtensions.ts';
import { type CellDraft, readDraft } from './useCellEditor.ts';

type FormulaReferencesProps = {
  editor: Editor;
  draft: CellDraft;
  size: CellCoords;
  gridRef: RefObject<Element | null>;
};

/** Whether the open formula waits for a reference. */
export const isPickingReference = (grid: Element) => !!grid.querySelector('.GridSurface.picking');

/** Marks the cells that the formula refers to. Where a reference can stand at the caret, the mouse writes it. */
export function FormulaReferences({ editor, draft, size, gridRef }: FormulaReferencesProps) {
  const slot = getReferenceSlot(draft.text, draft.start);
  const references = getCellReferences(draft.text, size);
  const picked = slot?.anchor && references.find(({ start }) => start === slot.start);
  const isTouch = useAppSelector(getIsTouchSelector);

  function write(start: number, range: CellSelectionRange, separator = '') {
    if (!editor.isDestroyed) replaceCellText(editor, start, readDraft(editor).end, separator + getCellRangeName(range));
  }

  function startPicking(press: MouseEvent) {
    const grid = gridRef.current;
    if (!grid || !slot || press.button !== 0) return;

    const pressed = getCellAtPoint(grid, press);
    const isExtending = press.shiftKey || slot.isRangeBegun;
    const anchor = (isExtending && slot.anchor) || pressed;
    const isFurther = hasCommandModifier(press) && !isExtending && slot.anchor;
    const pickUpTo = (cell: CellCoords) =>
      isFurther ? write(draft.start, toRange(anchor, cell), ',') : write(slot.start, toRange(anchor, cell));
    pickUpTo(pressed);
    followPointerOverCells(grid, pressed, { onEnter: pickUpTo });
  }

  /** A finger scrolls the board, so it needs a handle to pick more than one cell. */
  function startExtending(event: PointerEvent) {
    const anchor = slot?.anchor;
    if (!gridRef.current || !anchor) return;
    preventFling(event);
    followPointerOverCells(gridRef.current, anchor, { onEnter: (cell) => write(slot.start, toRange(anchor, cell)) });
  }

  return (
    <>
      {uniqBy(references, ({ area }) => area).map(({ bounds, area }) => (
        <CellArea key={area} className={`referenced ${getReferenceClass(area)}`} bounds={bounds} />
      ))}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard types the reference */}
      {slot && <div className="GridSurface picking" onMouseDown={startPicking} />}
      {picked && isTouch && (
        <CellArea className="picked" bounds={picked.bounds}>
          <div className="fill-handle" onPointerDown={startExtending} />
        </CellArea>
      )}
    </>
  );
}

import type { Editor } from '@tiptap/core';
import { uniqBy } from 'es-toolkit';
import type { MouseEvent, RefObject } from 'react';
import { getCellRangeName } from '#common/table/formula/cellNames.ts';
import { getCellReferences } from '#common/table/formula/formulaReferences.ts';
import { getReferenceSlot } from '#common/table/formula/formulaTyping.ts';
import { toRange } from '#common/table/tableCellSelectionUtils.ts';
import type { CellCoords } from '#common/table/tableTypes.ts';
import { hasCommandModifier } from '../../../utils/keyboard/keyboardUtility.ts';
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

  function startPicking(press: MouseEvent) {
    const grid = gridRef.current;
    if (!grid || !slot || press.button !== 0) return;

    const pressed = getCellAtPoint(grid, press);
    const anchor = (press.shiftKey && slot.anchor) || pressed;
    const isFurther = hasCommandModifier(press) && !press.shiftKey && slot.anchor;
    const start = isFurther ? draft.start : slot.start;

    function pickUpTo(cell: CellCoords) {
      if (editor.isDestroyed) return;
      const name = (isFurther ? ',' : '') + getCellRangeName(toRange(anchor, cell));
      replaceCellText(editor, start, readDraft(editor).end, name);
    }
    pickUpTo(pressed);
    followPointerOverCells(grid, pressed, { onEnter: pickUpTo });
  }

  return (
    <>
      {uniqBy(getCellReferences(draft.text, size), ({ area }) => area).map(({ bounds, area }) => (
        <CellArea key={area} className={`referenced ${getReferenceClass(area)}`} bounds={bounds} />
      ))}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard types the reference */}
      {slot && <div className="GridSurface picking" onMouseDown={startPicking} />}
    </>
  );
}

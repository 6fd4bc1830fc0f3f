import type { Editor } from '@tiptap/core';
import { useEffect, useEffectEvent } from 'react';
import { SimpleDateTimePicker } from '#client/components/datetime/SimpleDateTimePicker.tsx';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { keepFocusFromButtons } from '#client/utils/dom/domUtil.ts';
import { fromLocalDate, getClockTime, toLocalDate } from '#common/table/cellTypes/dateNumbers.ts';
import { addThisYear, parseTableDateTime } from '#common/table/cellTypes/tableInputDateUtils.ts';
import { getTypedDateText } from '#common/table/tableCellFormattingUtils.ts';
import type { CellFormattingOptions } from '#common/table/tableTypes.ts';
import { replaceCellText } from './cellEditorExtensions.ts';

type DatePickerContainerProps = { editor: Editor; text: string; type: CellFormattingOptions };

/** Shows the date that the open cell's text reads as, and writes into that text only what is picked. */
export function DatePickerContainer({ editor, text, type }: DatePickerContainerProps) {
  const locale = useAppSelector(getCurrentUserLocale);

  /** Text that is no date counts as today, with what the cell is set to show. */
  function read(written: string) {
    const options = { ...type, hasTime: type.hasTime && type.timeFormat !== 'NONE' };
    return parseTableDateTime(addThisYear(written), locale) ?? { dateNumber: Math.floor(getClockTime()), options };
  }

  // The text comes from the editor, because the picker may report a date and the switch of the time in one go.
  function write(change: { date?: Date; hasTime?: boolean }) {
    const now = editor.getText();
    const { dateNumber, options } = read(now);
    const picked = change.date ? fromLocalDate(change.date) : dateNumber;
    const hasTime = change.hasTime ?? options.hasTime;
    const keepsFormat = hasTime && Math.floor(picked) === Math.floor(dateNumber);
    const dateFormat = keepsFormat ? options.dateFormat : undefined;
    replaceCellText(editor, 0, now.length, getTypedDateText(picked, { ...options, hasTime, dateFormat }, locale));
    editor.view.focus();
  }

  const offerToday = useEffectEvent(() => {
    if (text) return;
    write({});
    editor.commands.selectAll();
  });
  useEffect(() => offerToday(), []);

  const { dateNumber, options } = read(text);
  return (
    <FloatingPanel
      className="TableDateTimePicker light"
      selector=".CellEditor"
      position={TooltipPosition.BOTTOM}
      pollPosition
      onMouseDown={keepFocusFromButtons}
    >
      <SimpleDateTimePicker
        date={toLocalDate(dateNumber)}
        hasTime={options.hasTime}
        locale={locale}
        updateDate={(picked) => write({ date: picked })}
        updateDateHasTime={(isOn) => write({ hasTime: isOn })}
      />
    </FloatingPanel>
  );
}

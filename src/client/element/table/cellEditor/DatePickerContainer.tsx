import type { Editor } from '@tiptap/core';
import { useEffect, useEffectEvent } from 'react';
import { SimpleDateTimePicker } from '#client/components/datetime/SimpleDateTimePicker.tsx';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { keepFocusFromButtons } from '#client/utils/dom/domUtil.ts';
import { fromLocalDate, toLocalDate, toUtcDate } from '#common/table/cellTypes/dateNumbers.ts';
import { parseTableDateTime } from '#common/table/cellTypes/tableInputDateUtils.ts';
import { formatDateTimeText } from '#common/utils/dateText.ts';
import { replaceCellText } from './cellEditorExtensions.ts';

type DatePickerContainerProps = { editor: Editor; text: string };

/** Shows the date that the open cell's text reads as, and writes into that text only what is picked. */
export function DatePickerContainer({ editor, text }: DatePickerContainerProps) {
  const locale = useAppSelector(getCurrentUserLocale);
  const parsed = parseTableDateTime(text, locale);
  const date = parsed ? toLocalDate(parsed.dateNumber) : new Date(new Date().setHours(0, 0, 0, 0));
  const { hasTime, hasSeconds } = parsed?.options ?? {};

  // The text comes from the editor, because the picker may report a date and the switch of the time in one go.
  function write(change: { date?: Date; hasTime?: boolean }) {
    const now = editor.getText();
    const current = parseTableDateTime(now, locale);
    const options = { hasTime: change.hasTime ?? current?.options.hasTime, hasSeconds, useTwelveHour: true };
    const picked = change.date ? fromLocalDate(change.date) : (current?.dateNumber ?? fromLocalDate(date));
    replaceCellText(editor, 0, now.length, formatDateTimeText(toUtcDate(picked), options, locale));
    editor.view.focus();
  }

  const offerToday = useEffectEvent(() => {
    if (text) return;
    write({});
    editor.commands.selectAll();
  });
  useEffect(() => offerToday(), []);

  return (
    <FloatingPanel
      className="TableDateTimePicker light"
      selector=".CellEditor"
      position={TooltipPosition.BOTTOM}
      pollPosition
      onMouseDown={keepFocusFromButtons}
    >
      <SimpleDateTimePicker
        date={date}
        hasTime={hasTime}
        locale={locale}
        updateDate={(picked) => write({ date: picked })}
        updateDateHasTime={(isOn) => write({ hasTime: isOn })}
      />
    </FloatingPanel>
  );
}

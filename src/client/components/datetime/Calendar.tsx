import { type KeyboardEvent, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { getCurrentTime, getStartOfDay, isDateBefore, isSameDay } from '#common/utils/timeUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { useUpdateEffect } from '../../utils/react/useUpdateEffect.ts';
import { Button } from '../buttons/Button.tsx';
import { Icon } from '../icons/Icon.tsx';
import { addMonths, getDayAfterKey, getMonthWeeks, withTimeOfDay } from './calendarUtils.ts';
import './Calendar.scss';

type CalendarProps = {
  value?: Date | null;
  /** The picked day keeps the time of day of `value`. */
  onChange: (date: Date) => void;
  locale?: string;
  futureOnly?: boolean;
};

function createFormats(locale?: string) {
  const create = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(locale, { ...options, calendar: 'gregory' }).format;
  return {
    month: create({ month: 'long', year: 'numeric' }),
    weekday: create({ weekday: 'narrow' }),
    day: create({ dateStyle: 'full' }),
  };
}

export function Calendar({ value, onChange, locale, futureOnly }: CalendarProps) {
  const today = getStartOfDay(getCurrentTime());
  const isPast = (day: Date) => !!futureOnly && isDateBefore(day, today);

  // The cursor decides which month shows, and is the one day that Tab stops at.
  const [wantedDay, setCursor] = useState(value ?? today);
  const cursor = isPast(wantedDay) ? today : wantedDay;
  const cursorRef = useRef<HTMLButtonElement>(null);
  /** Whether the last click led to another month, and other days lie under the pointer since. */
  const hasTurned = useRef(false);
  useUpdateEffect(() => {
    if (value) setCursor(value);
  }, [value?.getTime()]);

  const format = useMemo(() => createFormats(locale), [locale]);
  const weeks = getMonthWeeks(cursor, locale);

  function moveFocus(day: Date) {
    flushSync(() => setCursor(day));
    cursorRef.current?.focus();
  }

  function handleKeyDown(event: KeyboardEvent) {
    const day = getDayAfterKey(event.key, cursor, locale);
    if (!day) return;
    event.preventDefault();
    event.stopPropagation();
    moveFocus(day);
  }

  const renderDay = (day: Date) => (
    <Button
      key={day.getTime()}
      ref={isSameDay(day, cursor) ? cursorRef : undefined}
      className={classNames('calendar-tile', {
        'calendar-tile--past': isPast(day),
        'calendar-tile--other-month': day.getMonth() !== cursor.getMonth(),
      })}
      tabIndex={isSameDay(day, cursor) ? 0 : -1}
      disabled={isPast(day)}
      aria-label={format.day(day)}
      aria-pressed={isSameDay(day, value)}
      aria-current={isSameDay(day, today) && 'date'}
      onKeyDown={handleKeyDown}
      onClick={({ detail }) => {
        // A double click chooses the day: its second half must not take it away again, nor hit one of the next page.
        if (detail > 1 && value && (hasTurned.current || isSameDay(day, value))) return moveFocus(value);
        hasTurned.current = day.getMonth() !== cursor.getMonth();
        moveFocus(day);
        onChange(withTimeOfDay(day, value));
      }}
    >
      {day.getDate()}
    </Button>
  );

  return (
    <div className="Calendar">
      <div className="calendar-navigation">
        <span className="calendar-month" aria-live="polite">
          {format.month(cursor)}
        </span>
        <Button
          aria-label="Previous month"
          aria-disabled={isPast(new Date(cursor.getFullYear(), cursor.getMonth(), 0))}
          onClick={() => setCursor(addMonths(cursor, -1))}
        >
          <Icon name="chevron-left" />
        </Button>
        <Button className="next" aria-label="Next month" onClick={() => setCursor(addMonths(cursor, 1))}>
          <Icon name="chevron-left" />
        </Button>
      </div>
      <div className="calendar-days">
        {weeks[0]?.map((day) => (
          <span key={day.getDay()} className="calendar-weekday" aria-hidden>
            {format.weekday(day)}
          </span>
        ))}
        {weeks.flat().map(renderDay)}
      </div>
    </div>
  );
}

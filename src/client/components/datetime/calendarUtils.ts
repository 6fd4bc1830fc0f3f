import { addDays } from '#common/utils/timeUtil.ts';

const DAYS_IN_WEEK = 7;
const WEEKS_SHOWN = 6;

/** The same day in another month, or that month's last. */
export function addMonths(day: Date, months: number) {
  const lastDay = new Date(day.getFullYear(), day.getMonth() + months + 1, 0);
  return day.getDate() < lastDay.getDate()
    ? new Date(lastDay.getFullYear(), lastDay.getMonth(), day.getDate())
    : lastDay;
}

/** Counts from 0, on Sunday in the United States and on Monday elsewhere. */
const getDayOfWeek = (day: Date, locale = 'en-US') =>
  locale === 'en-US' ? day.getDay() : (day.getDay() + 6) % DAYS_IN_WEEK;

/** The weeks around the month of that day, always as many, so that the calendar keeps its height. */
export function getMonthWeeks(day: Date, locale?: string) {
  const first = new Date(day.getFullYear(), day.getMonth(), 1);
  const lead = getDayOfWeek(first, locale);
  return Array.from({ length: WEEKS_SHOWN }, (_, week) =>
    Array.from({ length: DAYS_IN_WEEK }, (_, weekday) => addDays(first, week * DAYS_IN_WEEK + weekday - lead)),
  );
}

export function getDayAfterKey(key: string, day: Date, locale?: string): Date | undefined {
  const weekday = getDayOfWeek(day, locale);
  if (key === 'PageUp' || key === 'PageDown') return addMonths(day, key === 'PageUp' ? -1 : 1);
  const steps: Record<string, number> = {
    ArrowLeft: -1,
    ArrowRight: 1,
    ArrowUp: -DAYS_IN_WEEK,
    ArrowDown: DAYS_IN_WEEK,
    Home: -weekday,
    End: DAYS_IN_WEEK - 1 - weekday,
  };
  const step = steps[key];
  return step === undefined ? undefined : addDays(day, step);
}

export function withTimeOfDay(day: Date, time: Date | null | undefined) {
  const date = new Date(day);
  if (time) date.setHours(time.getHours(), time.getMinutes(), time.getSeconds(), time.getMilliseconds());
  return date;
}

import { isEqual } from 'es-toolkit';
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { Calendar } from '#client/components/datetime/Calendar.tsx';
import { withTimeOfDay } from '#client/components/datetime/calendarUtils.ts';
import { DueDateTimePicker } from '#client/components/datetime/DueDateTimePicker.tsx';
import { SimpleSelectInput } from '#client/components/form/fields/SimpleSelectInput.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { toContentEdit, useDraft } from '#client/element/drafts/useDraft.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { getDueTime, getShowDueDate, getTaskDueDate, type TaskDueDate } from '#common/tasks/taskContent.ts';
import {
  chooseReminder,
  getReminderOptions,
  REMINDER_VALUES,
  type ReminderValue,
} from '#common/tasks/taskReminders.ts';
import { getCurrentTime, HOUR, isSameDay, toLocalIsoText } from '#common/utils/timeUtil.ts';
import {
  closePillPopup,
  getDueDateContent,
  getPillPopupId,
  removePill,
  setElementDueDate,
  setOpenPicker,
  setPillShown,
} from '../taskPillActions.ts';

const REMINDER_TEXT: Record<ReminderValue, string> = {
  [REMINDER_VALUES.NONE]: 'No reminder',
  [REMINDER_VALUES.WHEN_DUE]: "When it's due",
  [REMINDER_VALUES.TEN_MINUTES_BEFORE]: '10 minutes before',
  [REMINDER_VALUES.ONE_HOUR_BEFORE]: '1 hour before',
  [REMINDER_VALUES.NINE_AM_DAY_OF]: "9am the day it's due",
  [REMINDER_VALUES.NINE_AM_DAY_BEFORE]: '9am the day before',
};

const getNewDate = () => new Date(new Date(getCurrentTime()).setHours(17, 0, 0, 0));

const getDefaultDueDate = (): TaskDueDate => ({
  dueDate: toLocalIsoText(getNewDate()),
  hasDueDateTime: false,
  dueReminder: REMINDER_VALUES.NINE_AM_DAY_OF,
});

/** The time that is offered first. It lies ahead: one that is added in the evening would else be overdue at once. */
function getUpcomingTime(date: Date) {
  if (+date > getCurrentTime()) return date;
  const nextHour = new Date(new Date(getCurrentTime() + HOUR).setMinutes(0, 0, 0));
  return isSameDay(nextHour, date) ? nextHour : date;
}

type DueDateReminderSelectProps = {
  value: ReminderValue;
  onChange: (value: ReminderValue) => void;
  hasDueDateTime: boolean;
};

const DueDateReminderSelect = ({ value, onChange, hasDueDateTime }: DueDateReminderSelectProps) => (
  <div className="DueDateReminderSelect reminder-section">
    <span className="bell-icon-container">
      <Icon name="reminder-bell" />
    </span>
    <SimpleSelectInput
      aria-label="Reminder"
      value={value}
      options={getReminderOptions(hasDueDateTime).map((id) => ({ id, name: REMINDER_TEXT[id] }))}
      onChange={({ target }) => onChange(target.value as ReminderValue)}
    />
  </div>
);

function readDueDate(state: RootState, elementId: string) {
  const task = getElements(state).get(elementId);
  return task && { showDueDate: getShowDueDate(task), dueDate: null, ...getTaskDueDate(task) };
}
type DueDateState = ReturnType<typeof readDueDate>;

/** Stores all that is picked as one change when the chooser closes, unless somebody else has chosen meanwhile. */
function useSaveOnClose(elementId: string) {
  const { dispatch, getState } = useAppStore();
  const unsaved = useRef<{ due: TaskDueDate; before: DueDateState }>(undefined);
  const draft = useDraft(() => {
    const { due, before } = unsaved.current ?? {};
    return due && before && toContentEdit(elementId, getDueDateContent(due), before);
  });

  useLayoutEffect(() => {
    function save() {
      const { due, before } = unsaved.current ?? {};
      unsaved.current = undefined;
      if (due && isEqual(before, readDueDate(getState(), elementId))) dispatch(setElementDueDate(elementId, due));
      draft.clearIfSaved();
    }
    window.addEventListener('beforeunload', save);
    const forget = setOpenPicker(save);
    return () => {
      forget();
      window.removeEventListener('beforeunload', save);
      save();
    };
  }, [dispatch, getState, elementId, draft]);

  return (due?: TaskDueDate) => {
    unsaved.current = due && { due, before: readDueDate(getState(), elementId) };
    draft.write();
  };
}

type Props = { elementId: string; due?: TaskDueDate; onChange: (due?: TaskDueDate) => void };

export function TaskDueDatePopupContent({ elementId, due, onChange }: Props) {
  const { dispatch, getState } = useAppStore();
  const locale = useAppSelector(getCurrentUserLocale);
  const rootRef = useRef<HTMLDivElement>(null);
  const pickedReminder = useRef<ReminderValue>(undefined);
  const setUnsaved = useSaveOnClose(elementId);

  const values = due ?? getDefaultDueDate();
  const date = new Date(getDueTime(values));

  useLayoutEffect(() => {
    rootRef.current?.querySelector<HTMLElement>('.calendar-tile[tabindex="0"]')?.focus({ preventScroll: true });
  }, []);

  function setDraft(draft?: TaskDueDate) {
    setUnsaved(draft);
    onChange(draft);
  }

  const change = (changes: Partial<TaskDueDate>) => setDraft({ ...values, ...changes });
  const setDate = (picked: Date) => change({ dueDate: toLocalIsoText(picked) });

  function pickDay(day: Date) {
    if (!due || !isSameDay(day, date)) return setDate(day);
    setDraft(undefined);
    if (getTaskDueDate(getElements(getState()).get(elementId))) dispatch(setPillShown('due-date', elementId, true));
  }

  const setHasTime = (hasDueDateTime: boolean) =>
    change({
      hasDueDateTime,
      dueDate: toLocalIsoText(hasDueDateTime ? getUpcomingTime(date) : date),
      dueReminder: chooseReminder(hasDueDateTime, values.dueReminder, pickedReminder.current),
    });

  function pickReminder(dueReminder: ReminderValue) {
    pickedReminder.current = dueReminder;
    change({ dueReminder });
  }

  function handleKeyDown(event: KeyboardEvent) {
    const isRemoval = event.key === 'Backspace' || event.key === 'Delete';
    // Return confirms the day that is picked: a click on it, or Space, takes it away.
    const isConfirmation = event.key === 'Enter' && (event.target as Element).matches('[aria-pressed=true]');
    if (!isRemoval && !isConfirmation) return;
    // The key must not reach the text, which has the focus again before the browser acts on it.
    event.preventDefault();
    // A Return that is held down has only just picked the day.
    if (event.repeat) return;
    if (isRemoval) return dispatch(removePill('due-date', elementId));
    // As after Escape, the next key goes on from the pill.
    document.querySelector<HTMLElement>(`#${getPillPopupId('due-date', elementId)}-target button`)?.focus();
    dispatch(closePillPopup('due-date', elementId));
  }

  return (
    <div
      ref={rootRef}
      className="TaskDueDatePopupContent"
      role="dialog"
      aria-label="Due date"
      tabIndex={-1}
      onKeyDown={handleKeyDown}
    >
      <div className="calendar-section">
        <Calendar
          value={due && date}
          onChange={(day) => pickDay(withTimeOfDay(day, date))}
          locale={locale}
          futureOnly
        />
      </div>
      <div className="time-section">
        <DueDateTimePicker
          hasDueDateTime={values.hasDueDateTime}
          setHasDueDateTime={setHasTime}
          dueDate={date}
          setDueDate={setDate}
        />
      </div>
      <DueDateReminderSelect
        value={values.dueReminder}
        onChange={pickReminder}
        hasDueDateTime={values.hasDueDateTime}
      />
    </div>
  );
}

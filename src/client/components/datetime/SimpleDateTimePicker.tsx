import { Calendar } from './Calendar.tsx';
import { DueDateTimePicker } from './DueDateTimePicker.tsx';

type SimpleDateTimePickerProps = {
  date?: Date | null;
  updateDate: (date: Date) => void;
  hasTime?: boolean;
  updateDateHasTime: (hasTime: boolean) => void;
  locale?: string;
};

export const SimpleDateTimePicker = ({
  date,
  updateDate,
  hasTime,
  updateDateHasTime,
  locale,
}: SimpleDateTimePickerProps) => (
  <div className="SimpleDateTimePicker">
    <div className="calendar-section">
      <Calendar value={date} onChange={updateDate} locale={locale} />
    </div>
    <div className="time-section">
      <DueDateTimePicker
        hasDueDateTime={hasTime}
        setHasDueDateTime={updateDateHasTime}
        dueDate={date}
        setDueDate={updateDate}
        unsetTimeMessage="Add time…"
      />
    </div>
  </div>
);

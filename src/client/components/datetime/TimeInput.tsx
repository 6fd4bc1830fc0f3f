import { twoDigits } from '#common/utils/stringUtil.ts';
import { getCurrentTime, isDateBefore, isSameDay } from '#common/utils/timeUtil.ts';
import { SimpleSelectInput } from '../form/fields/SimpleSelectInput.tsx';
import './TimeInput.scss';

const HALF_DAY = 12;
const MINUTE_STEP = 5;

const hoursOptions = [12, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];
const minutesOptions = Array.from({ length: 60 / MINUTE_STEP }, (_, index) => index * MINUTE_STEP);
const meridiemOptions = ['am', 'pm'];

/** The first minute of the value's day that may be picked, counted from midnight. */
function getEarliestMinute(value: Date, min: Date | undefined) {
  if (min && isSameDay(value, min)) return min.getHours() * 60 + min.getMinutes();
  return isDateBefore(value, min) ? Number.POSITIVE_INFINITY : 0;
}

type TimeInputProps = { value?: Date | null; onChange: (date: Date) => void; min?: Date };

export function TimeInput({ value, onChange, min }: TimeInputProps) {
  const date = value ?? new Date(getCurrentTime());
  const hours = date.getHours();
  const minutes = date.getMinutes();
  const half = Math.floor(hours / HALF_DAY);

  const isTooEarly = (hour: number, minute = 59) => hour * 60 + minute < getEarliestMinute(date, min);
  const pick = (hour: number, minute = minutes) => onChange(new Date(new Date(date).setHours(hour, minute)));

  return (
    <div className="TimeInput">
      <SimpleSelectInput
        className="hours"
        aria-label="Hour"
        value={hours % HALF_DAY || HALF_DAY}
        onChange={({ target }) => pick(half * HALF_DAY + target.selectedIndex)}
      >
        {hoursOptions.map((hour, index) => (
          <option key={hour} value={hour} disabled={isTooEarly(half * HALF_DAY + index)}>
            {twoDigits(hour)}
          </option>
        ))}
      </SimpleSelectInput>
      :
      <SimpleSelectInput
        className="minutes"
        aria-label="Minute"
        value={minutes - (minutes % MINUTE_STEP)}
        onChange={({ target }) => pick(hours, Number(target.value))}
      >
        {minutesOptions.map((minute) => (
          <option key={minute} value={minute} disabled={isTooEarly(hours, minute)}>
            {twoDigits(minute)}
          </option>
        ))}
      </SimpleSelectInput>
      <SimpleSelectInput
        className="meridiem"
        aria-label="am or pm"
        value={meridiemOptions[half]}
        onChange={({ target }) => pick(target.selectedIndex * HALF_DAY + (hours % HALF_DAY))}
      >
        {meridiemOptions.map((meridiem, index) => (
          <option key={meridiem} disabled={isTooEarly((index + 1) * HALF_DAY - 1)}>
            {meridiem}
          </option>
        ))}
      </SimpleSelectInput>
    </div>
  );
}

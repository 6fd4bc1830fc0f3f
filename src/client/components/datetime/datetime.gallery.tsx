import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { Calendar } from './Calendar.tsx';
import { SimpleDateTimePicker } from './SimpleDateTimePicker.tsx';
import { TimeInput } from './TimeInput.tsx';

export function DateAndTime() {
  const [date, setDate] = useState(() => new Date());
  const [hasTime, setHasTime] = useState(false);
  return (
    <>
      <Specimen label="Picker" stacked>
        <SimpleDateTimePicker date={date} updateDate={setDate} hasTime={hasTime} updateDateHasTime={setHasTime} />
      </Specimen>
      <Specimen label="Future only, in German" stacked>
        <Calendar value={date} onChange={setDate} locale="de" futureOnly />
        <TimeInput value={date} onChange={setDate} min={new Date()} />
      </Specimen>
    </>
  );
}

import { useRef } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { useUpdateEffect } from '../../utils/react/useUpdateEffect.ts';
import { AnchorButton } from '../buttons/AnchorButton.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { Icon } from '../icons/Icon.tsx';
import { TimeInput } from './TimeInput.tsx';
import './DueDateTimePicker.scss';

type DueDateTimePickerProps = {
  hasDueDateTime?: boolean;
  setHasDueDateTime: (hasTime: boolean) => void;
  dueDate?: Date | null;
  setDueDate: (date: Date) => void;
  unsetTimeMessage?: string;
};

export function DueDateTimePicker(props: DueDateTimePickerProps) {
  const { hasDueDateTime, setHasDueDateTime, dueDate, setDueDate, unsetTimeMessage = 'Add due time…' } = props;
  const rootRef = useRef<HTMLDivElement>(null);

  // The button that added or removed the time has gone, and the focus with it.
  useUpdateEffect(() => {
    if (document.activeElement === document.body)
      rootRef.current?.querySelector<HTMLElement>('select, button')?.focus();
  }, [hasDueDateTime]);

  return (
    <div ref={rootRef} className={classNames('DueDateTimePicker', hasDueDateTime ? 'set' : 'unset')}>
      {hasDueDateTime ? (
        <>
          <Icon name="clock" />
          <div className="inputs">
            <TimeInput value={dueDate} onChange={setDueDate} />
            <AnchorButton className="secondary" onClickFn={() => setHasDueDateTime(false)}>
              Clear
            </AnchorButton>
          </div>
        </>
      ) : (
        <StyledButton className="enable-time secondary full-width" onClickFn={() => setHasDueDateTime(true)}>
          <Icon name="clock" />
          <span className="time-text">{unsetTimeMessage}</span>
        </StyledButton>
      )}
    </div>
  );
}

import { type ReactNode, useRef, useState } from 'react';
import { ToggleContents } from '#client/components/form/fields/ToggleContents.tsx';
import { ToggleInput } from '#client/components/form/fields/ToggleInput.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import { describeSharingFailure } from '../sharingService.ts';

type PublishSwitchProps = {
  label: string;
  details?: ReactNode;
  active: boolean;
  disabled?: boolean;
  className?: string;
  /** May answer with the promise of a request. */
  onChange: (active: boolean) => unknown;
  /** Unfolds below the switch while it is on. */
  children?: ReactNode;
};

/** Moves at once, and goes back with the reason when the change fails. The next change waits until this is answered. */
export function PublishSwitch({ label, details, active, disabled, className, onChange, children }: PublishSwitchProps) {
  const [requested, setRequested] = useState<boolean>();
  const [failure, setFailure] = useState<string>();
  const latestPosition = useRef<boolean>(undefined);
  const latestOnChange = useUpdatedRef(onChange);

  async function change(position: boolean) {
    const isBusy = latestPosition.current !== undefined;
    latestPosition.current = position;
    setRequested(position);
    setFailure(undefined);
    if (isBusy) return;

    try {
      let sent: boolean;
      do {
        sent = latestPosition.current;
        await latestOnChange.current(sent);
      } while (sent !== latestPosition.current);
    } catch (error) {
      setFailure(describeSharingFailure(error));
    }
    latestPosition.current = undefined;
    setRequested(undefined);
  }

  return (
    <div className={classNames('PublishSwitch', className)} aria-busy={requested !== undefined}>
      <ToggleInput
        label={
          <>
            <span className="label">{label}</span>
            {details && <span className="details">{details}</span>}
          </>
        }
        active={requested ?? active}
        disabled={disabled}
        onChange={(event) => change(event.target.checked)}
      />
      {failure && (
        <div className="failure" role="alert">
          {failure}
        </div>
      )}
      {children !== undefined && (
        <ToggleContents active={active}>
          <div className="revealed">{children}</div>
        </ToggleContents>
      )}
    </div>
  );
}

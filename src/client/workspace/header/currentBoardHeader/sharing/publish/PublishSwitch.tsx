import { type ReactNode, useState } from 'react';
import { ToggleContents } from '#client/components/form/fields/ToggleContents.tsx';
import { ToggleInput } from '#client/components/form/fields/ToggleInput.tsx';
import { classNames } from '#client/utils/classNames.ts';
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

/** Moves at once, takes no second change until the first is answered, and goes back with the reason when that fails. */
export function PublishSwitch({ label, details, active, disabled, className, onChange, children }: PublishSwitchProps) {
  const [requested, setRequested] = useState<boolean>();
  const [failure, setFailure] = useState<string>();
  const isBusy = requested !== undefined;

  async function change(position: boolean) {
    if (isBusy) return;
    setRequested(position);
    setFailure(undefined);
    try {
      await onChange(position);
    } catch (error) {
      setFailure(describeSharingFailure(error));
    }
    setRequested(undefined);
  }

  return (
    <div className={classNames('PublishSwitch', className)} aria-busy={isBusy}>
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

import { ToggleInput } from '../../../../components/form/fields/ToggleInput.tsx';
import { classNames } from '../../../../utils/classNames.ts';
import './SettingsRow.scss';

export type SettingsRowProps = {
  className?: string;
  label: string;
  details?: string;
  active: boolean;
  onChange: (active: boolean) => void;
};

/** A switch that a click anywhere on its row moves. */
export const SettingsRow = ({ className, label, details, active, onChange }: SettingsRowProps) => (
  <ToggleInput
    className={classNames('SettingsRow', className, { 'has-details': details })}
    label={
      <>
        {label} {details && <span className="details">{details}</span>}
      </>
    }
    active={active}
    onChange={(event) => onChange(event.target.checked)}
  />
);

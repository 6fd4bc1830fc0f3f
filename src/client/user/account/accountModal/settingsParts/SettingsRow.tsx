import { ToggleInput } from '../../../../components/form/fields/ToggleInput.tsx';
import './SettingsRow.scss';

export type SettingsRowProps = {
  label: string;
  details?: string;
  active: boolean;
  onChange: (active: boolean) => void;
};

/** A switch that a click anywhere on its row moves. */
export const SettingsRow = ({ label, details, active, onChange }: SettingsRowProps) => (
  <ToggleInput
    className="SettingsRow"
    label={
      <>
        {label} {details && <span className="details">{details}</span>}
      </>
    }
    active={active}
    onChange={(event) => onChange(event.target.checked)}
  />
);

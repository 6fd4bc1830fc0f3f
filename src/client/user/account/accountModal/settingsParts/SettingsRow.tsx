/*
 * Turns a `ToggleInput` into a settings row with a label and optional details. It holds no state
 * of its own: the caller passes `active` and receives the new position as a boolean.
 */
import { ToggleInput } from '#client/components/form/fields/ToggleInput.tsx';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import './SettingsRow.scss';

export type SettingsRowProps = {
  className?: string;
  label: string;
  details?: string;
  /** By default a phone has no room for the details. */
  showDetailsOnMobile?: boolean;
  active: boolean;
  onChange: (active: boolean) => void;
};

/** A switch that a click anywhere on its row moves. */
export function SettingsRow({ className, label, details, showDetailsOnMobile, active, onChange }: SettingsRowProps) {
  // Governs just the text of the details. The `has-details` class is set whenever details are
  // given, even on a phone that doesn't show them.
  const isDesktop = !useAppSelector(selectIsMobileAppMode);
  return (
    <ToggleInput
      className={classNames('SettingsRow', className, { 'has-details': details })}
      label={
        <>
          {label} {details && (isDesktop || showDetailsOnMobile) && <span className="details">{details}</span>}
        </>
      }
      active={active}
      onChange={(event) => onChange(event.target.checked)}
    />
  );
}

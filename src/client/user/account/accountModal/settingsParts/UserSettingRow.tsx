/*
 * Binds a `SettingsRow` to a boolean setting of the current user, reading it from the store and
 * saving its opposite when the switch is moved.
 */
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import type { UserSettings } from '#common/users/userModel.ts';
import { getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import { saveSettings } from '../../accountActions.ts';
import { SettingsRow, type SettingsRowProps } from './SettingsRow.tsx';

/**
 * Keys of settings that aren't boolean map to `never` and so vanish from the union. `Required` and
 * `-?` remove the optional mark, without which `boolean | undefined` would fail the test.
 */
type Flag = {
  [Key in keyof UserSettings]-?: Required<UserSettings>[Key] extends boolean ? Key : never;
}[keyof UserSettings];

type UserSettingRowProps = Pick<SettingsRowProps, 'label' | 'details'> & {
  setting: Flag;
  /** The switch is on while the setting is false. */
  inverted?: boolean;
};

/** The switch of one setting of the account. */
export function UserSettingRow({ setting, inverted = false, ...texts }: UserSettingRowProps) {
  const dispatch = useAppDispatch();
  // A missing setting counts as false. A change negates this value, not the switch's position, so
  // it also works for an inverted row.
  const value = useAppSelector((state) => !!getUserSetting(getCurrentUser(state), setting));

  return (
    <SettingsRow
      {...texts}
      active={value !== inverted}
      onChange={() => dispatch(saveSettings({ [setting]: !value }))}
    />
  );
}

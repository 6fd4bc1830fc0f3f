import { setDebugToolbarEnabled } from '#client/debug/debugActions.ts';
import { isDebugToolbarEnabledSelector } from '#client/debug/debugStateSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { SettingsRow } from '../settingsParts/SettingsRow.tsx';

export function AccountDebugSettings() {
  const dispatch = useAppDispatch();
  const isToolbarEnabled = useAppSelector(isDebugToolbarEnabledSelector);

  return (
    <SettingsPage title="Debug settings">
      <SettingsRow
        label="Enable debug toolbar"
        active={isToolbarEnabled}
        onChange={(enabled) => dispatch(setDebugToolbarEnabled(enabled))}
      />
    </SettingsPage>
  );
}

/*
 * Lists the switches for boards, editing and effects in three groups. The rows are
 * `UserSettingRow`s, which read and save a setting of the user by its key, except for the 3D drag
 * effects. That value belongs to the interface settings, so this component reads it and dispatches
 * its change itself.
 */
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getUndoRedoButtonsSettingKey } from '#client/user/currentUserSelector.ts';
import { setDnd3dEffects } from '../../interfaceSettings/interfaceSettingsActions.ts';
import { areDnd3dEffectsEnabledSelector } from '../../interfaceSettings/interfaceSettingsSelector.ts';
import { SettingsGroup, SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { SettingsRow } from '../settingsParts/SettingsRow.tsx';
import { UserSettingRow } from '../settingsParts/UserSettingRow.tsx';

export function AccountPreferencesSettings() {
  const dispatch = useAppDispatch();
  // Has its own selector and action because it applies to the device, as its row tells the user.
  // `UserSettingRow` would save it with the account.
  const areDnd3dEffectsEnabled = useAppSelector(areDnd3dEffectsEnabledSelector);
  // The selector returns the name of a setting, not its value, so the state decides which setting
  // the undo and redo row is about. The row uses this one key for both reading and writing, which
  // keeps the two in step.
  const undoRedoSetting = useAppSelector(getUndoRedoButtonsSettingKey);

  // A further boolean setting of the user needs just a `UserSettingRow` with its key, and no
  // handler here. A plain `SettingsRow` must be given both its state and its handler; it passes on
  // the switch's new position, which is dispatched unchanged.
  return (
    <SettingsPage title="Preferences">
      <SettingsGroup label="Boards">
        <UserSettingRow
          label="Show the dot grid"
          details="On boards without a setting of their own"
          setting="showGrid"
        />
        <UserSettingRow label="Offer templates on new boards" setting="enableTemplatePicker" />
        <UserSettingRow label="Double-click to create a note" setting="enableDoubleClickToCreateNotes" />
        <UserSettingRow
          label="Make room automatically"
          details="A card that grows pushes the cards below it down"
          setting="pushCards"
        />
      </SettingsGroup>
      <SettingsGroup label="Editing">
        <UserSettingRow label="Undo and redo buttons" setting={undoRedoSetting} />
        <UserSettingRow
          label="Suggestions"
          details="Offer to turn a card into something that suits its content"
          setting="enableFeatureSuggestion"
        />
      </SettingsGroup>
      <SettingsGroup label="Effects">
        <UserSettingRow
          label="Ink effect"
          details="Drawn strokes swell and taper like those of a pen"
          setting="enableDrawingInkEffect"
        />
        <SettingsRow
          label="3D drag effects"
          details="Cards tilt as you drag them, on this device"
          active={areDnd3dEffectsEnabled}
          onChange={(enabled) => dispatch(setDnd3dEffects(enabled))}
        />
      </SettingsGroup>
    </SettingsPage>
  );
}

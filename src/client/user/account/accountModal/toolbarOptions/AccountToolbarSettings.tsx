/*
 * Shows the tools available to the user as picture buttons, with which they choose what goes in
 * the toolbar. The page gets its list from the toolbar's own configuration; a `ToolbarOption` then
 * works out whether its tool is on, finds the picture and saves the flipped choice. The choices
 * are stored together as one object under `PRIMARY_TOOLS_SETTING`.
 */
import { kebabCase } from 'es-toolkit';
import { Icon } from '#client/components/icons/Icon.tsx';
import { type IconName, isIconName } from '#client/components/icons/iconSets.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getCreateElementToolbarTools } from '#client/workspace/toolbar/config/createElementToolbars.ts';
import {
  AI_ASSISTANT_TOOL_KEY,
  AUDIO_TOOL_KEY,
  HEADER_TOOL_KEY,
  MAP_TOOL_KEY,
  VIDEO_TOOL_KEY,
} from '#client/workspace/toolbar/config/primaryToolsConstants.ts';
import {
  getHasToolPreferenceEnabled,
  getUserPrimaryElementTools,
  PRIMARY_TOOLS_SETTING,
} from '#client/workspace/toolbar/utils/primaryToolsUtils.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { saveSettings } from '../../accountActions.ts';
import { SettingImageButton } from '../settingsParts/SettingImageButton.tsx';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import './AccountToolbarSettings.scss';

/** The tools whose picture is not named after their element type. */
const ICONS: Partial<Record<string, IconName>> = {
  [HEADER_TOOL_KEY]: 'element-header',
  [AUDIO_TOOL_KEY]: 'element-audio',
  [MAP_TOOL_KEY]: 'element-map',
  [VIDEO_TOOL_KEY]: 'element-video',
  [AI_ASSISTANT_TOOL_KEY]: 'ai-assistant',
  [ElementType.ANNOTATION_TYPE]: 'toolbar-draw',
  [ElementType.IMAGE_TYPE]: 'toolbar-image',
  [ElementType.FILE_TYPE]: 'toolbar-upload',
};

/**
 * `preferenceKey` does double duty: it is the key under which the choice is stored and the one by
 * which the picture is found.
 */
function ToolbarOption({ name, preferenceKey }: { name: string; preferenceKey: string }) {
  const dispatch = useAppDispatch();
  const primaryTools = getUserPrimaryElementTools(useAppSelector(getCurrentUser));
  const active = getHasToolPreferenceEnabled(primaryTools, preferenceKey);
  // Without an entry in `ICONS` the name is derived from the key, so `COMMENT_THREAD` would give
  // `element-comment-thread`. Such a name need not exist, which is why `isIconName` is asked
  // before rendering: an unknown one leaves the button with its label alone.
  const iconName = ICONS[preferenceKey] ?? `element-${kebabCase(preferenceKey)}`;
  // The other choices are copied in first, because the setting is saved as a whole: from `{ a:
  // true, b: false }`, a click on b saves `{ a: true, b: true }`.
  const toggle = () =>
    dispatch(saveSettings({ [PRIMARY_TOOLS_SETTING]: { ...primaryTools, [preferenceKey]: !active } }));

  return (
    <SettingImageButton
      className={classNames('ToolbarOption', { active })}
      label={name}
      selected={active}
      onClick={toggle}
    >
      {isIconName(iconName) && <Icon name={iconName} />}
    </SettingImageButton>
  );
}

export const AccountToolbarSettings = () => {
  // A tool without a `preferenceKey` gets no button, as there would be nothing to store its choice
  // under. One without a name is labelled with its id.
  const tools = getCreateElementToolbarTools(useAppSelector(getCurrentUser));
  return (
    <SettingsPage title="Toolbar" className="AccountToolbarSettings">
      <p className="secondary-text">Choose the tools for your toolbar. The others are under "More".</p>
      <div className="tools">
        {tools.map(
          ({ id, name = id, preferenceKey }) =>
            preferenceKey && <ToolbarOption key={id} name={name} preferenceKey={preferenceKey} />,
        )}
      </div>
    </SettingsPage>
  );
};

import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { chooseThemeMode } from '#client/theme/themeActions.ts';
import { THEMES } from '#client/theme/themeConstants.ts';
import { getThemeModeSelector } from '#client/theme/themeSelector.ts';
import { isBrowserThemeSupported } from '#client/theme/themeService.ts';
import { classNames } from '#client/utils/classNames.ts';
import { SettingChoices, SettingImageButton } from '../settingsParts/SettingImageButton.tsx';
import { SettingsRow } from '../settingsParts/SettingsRow.tsx';
import './ThemeSettingsSection.scss';

const CHOICES = [
  { theme: THEMES.LIGHT, label: 'Light mode', preview: 'light' },
  { theme: THEMES.DARK, label: 'Dark mode', preview: 'dark' },
];

export function ThemeSettingsSection() {
  const dispatch = useAppDispatch();
  const mode = useAppSelector(getThemeModeSelector);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isMatching = mode === THEMES.MATCH_BROWSER;

  return (
    <div className="ThemeSettingsSection">
      <SettingChoices className="ThemeSettingsPreviewButtons">
        {CHOICES.map(({ theme, label, preview }) => (
          <SettingImageButton
            key={theme}
            label={label}
            selected={mode === theme}
            showUnselected={isMobile}
            disabled={isMatching}
            onClick={() => dispatch(chooseThemeMode(theme))}
          >
            <span className={classNames('theme-preview', preview, { phone: isMobile })} />
          </SettingImageButton>
        ))}
      </SettingChoices>
      {isBrowserThemeSupported() && (
        <SettingsRow
          label="Match system theme"
          showDetailsOnMobile
          details="Quorvine will choose the theme that matches your operating system"
          active={isMatching}
          onChange={(matches) => dispatch(chooseThemeMode(matches ? THEMES.MATCH_BROWSER : THEMES.LIGHT))}
        />
      )}
    </div>
  );
}

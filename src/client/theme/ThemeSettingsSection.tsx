import { Button } from '../components/buttons/Button.tsx';
import { ToggleInput } from '../components/form/fields/ToggleInput.tsx';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { setThemeMode } from './themeActions.ts';
import { THEMES } from './themeConstants.ts';
import { getThemeModeSelector } from './themeSelector.ts';
import { isBrowserThemeSupported } from './themeService.ts';
import './ThemeSettingsSection.scss';

const CHOICES = [
  { theme: THEMES.LIGHT, label: 'Light mode', preview: 'light' },
  { theme: THEMES.DARK, label: 'Dark mode', preview: 'dark' },
];

export function ThemeSettingsSection() {
  const dispatch = useAppDispatch();
  const mode = useAppSelector(getThemeModeSelector);
  const isMatching = mode === THEMES.MATCH_BROWSER;

  return (
    <div className="ThemeSettingsSection">
      <div className="ThemeSettingsPreviewButtons">
        {CHOICES.map(({ theme, label, preview }) => (
          <Button
            key={theme}
            aria-pressed={mode === theme}
            disabled={isMatching}
            onClick={() => dispatch(setThemeMode(theme))}
          >
            <span className={`theme-preview ${preview}`} />
            {label}
          </Button>
        ))}
      </div>
      {isBrowserThemeSupported() && (
        <ToggleInput
          label="Match system theme"
          active={isMatching}
          onChange={() => dispatch(setThemeMode(isMatching ? THEMES.LIGHT : THEMES.MATCH_BROWSER))}
        />
      )}
    </div>
  );
}

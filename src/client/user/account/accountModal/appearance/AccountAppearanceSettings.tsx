import { ShortcutKeyGroup } from '#client/components/shortcuts/ShortcutKeyGroup.tsx';
import { IPadHidden } from '#client/components/visibility/IPadHidden.tsx';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { setGridSize } from '#client/utils/grid/gridActions.ts';
import { GRID } from '#client/utils/grid/gridConstants.ts';
import { getGridSizeName } from '#client/utils/grid/gridSizeSelector.ts';
import { SettingChoices, SettingImageButton } from '../settingsParts/SettingImageButton.tsx';
import { SettingsGroup, SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { UserSettingRow } from '../settingsParts/UserSettingRow.tsx';
import { ThemeSettingsSection } from './ThemeSettingsSection.tsx';
import './AccountAppearanceSettings.scss';

const SIZES = [
  { ...GRID.SMALL, label: 'Small' },
  { ...GRID.MEDIUM, label: 'Medium' },
  { ...GRID.LARGE, label: 'Large' },
];

const TOGGLE_THEME_KEYS = ['command', 'shift', 'd'];

function GridSizeChoices() {
  const dispatch = useAppDispatch();
  const currentName = useAppSelector(getGridSizeName);

  return (
    <SettingChoices>
      {SIZES.map(({ size, name, label }) => (
        <SettingImageButton
          key={name}
          label={label}
          selected={name === currentName}
          onClick={() => dispatch(setGridSize(size, name))}
        >
          <span className={`size-preview ${name}`}>Aa</span>
        </SettingImageButton>
      ))}
    </SettingChoices>
  );
}

export function AccountAppearanceSettings() {
  // The mobile interface has a fixed size.
  const isMobile = useAppSelector(selectIsMobileAppMode);

  return (
    <SettingsPage title="Appearance" className="AccountAppearanceSettings">
      <SettingsGroup label={isMobile ? 'Headings' : 'Interface size'}>
        {!isMobile && <GridSizeChoices />}
        <UserSettingRow
          label="Serif headings"
          details="Set titles and headings as on a printed page"
          setting="disableSerifHeadings"
          inverted
        />
      </SettingsGroup>
      <SettingsGroup
        label="Color scheme"
        hint={
          <IPadHidden>
            <ShortcutKeyGroup size="small" shortcut={TOGGLE_THEME_KEYS} />
          </IPadHidden>
        }
      >
        <ThemeSettingsSection />
      </SettingsGroup>
    </SettingsPage>
  );
}

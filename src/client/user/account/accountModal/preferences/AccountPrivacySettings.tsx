/*
 * Offers a switch for the viewing history and, if OneTrust has loaded by the time this renders, a
 * button that opens its cookie settings.
 */
import { kitGlobals, oneTrustLoaded } from '#client/app/oneTrust/oneTrustUtils.ts';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { UserSettingRow } from '../settingsParts/UserSettingRow.tsx';

/**
 * The setting means the opposite of the label, hence `inverted`: while `enableAnonymousViewing` is
 * false, the switch is on.
 */
export const AccountPrivacySettings = () => (
  <SettingsPage title="Privacy" className="AccountPrivacySettings">
    <UserSettingRow
      label="Save viewing history"
      details="Let the owners of published boards see when you've viewed them"
      setting="enableAnonymousViewing"
      inverted
    />
    {oneTrustLoaded() && (
      <p>
        <LinkButton className="danger settings-button" onClick={() => kitGlobals.OneTrust?.ToggleInfoDisplay?.()}>
          Modify cookie settings…
        </LinkButton>
      </p>
    )}
  </SettingsPage>
);

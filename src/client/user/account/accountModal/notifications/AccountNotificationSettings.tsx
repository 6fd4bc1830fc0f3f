/*
 * Shows two tables of checkboxes, with a row for a category of messages and a column for a
 * channel, followed by the push warning. The page calls `usePushPermission` once, builds from it
 * the list of channels that both tables share, and hands the same state to the warning. A checkbox
 * reads its bit from the user in the store and saves the flipped bits with `saveSettings`, so no
 * choice is held in local state.
 */
import { CheckboxInput } from '#client/components/form/fields/CheckboxInput.tsx';
import { NOTIFICATION_PERMISSIONS } from '#client/notifications/push/pushNotificationsConstants.ts';
import { usePushPermission } from '#client/notifications/push/usePushPermission.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import {
  type CommunicationChannel,
  getCommunicationPreferences,
  wantsCommunication,
} from '#common/users/utils/userPropertyUtils.ts';
import { saveSettings } from '../../accountActions.ts';
import {
  type CommunicationCategory,
  DELAYED_COMMS_PREFERENCES,
  REAL_TIME_COMMS_PREFERENCES,
} from '../../accountConstants.ts';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { PushNotificationsWarning } from './PushNotificationsWarning.tsx';
import './AccountNotificationSettings.scss';

/**
 * `setting` is the user property in which the channel's choices are stored as bits. `name` is the
 * column heading and also the React key, so it must be unique within a list of channels.
 */
type Channel = { setting: CommunicationChannel; name: string; disabled?: boolean };

/**
 * One shared object, because `ChannelCheckbox` recognises the email column by identity. A copy
 * with the same contents would lose the checkboxes of the categories that are mail only.
 */
const EMAIL: Channel = { setting: 'emailPreferences', name: 'Email' };

function ChannelCheckbox({ channel, category }: { channel: Channel; category: CommunicationCategory }) {
  const dispatch = useAppDispatch();
  const user = useAppSelector(getCurrentUser);
  const { setting, name, disabled } = channel;
  // The table still renders the cell around this, so the columns stay aligned when there is no
  // checkbox in it.
  if (category.isMailOnly && channel !== EMAIL) return null;

  // Category values are bit flags, so XOR flips one choice and leaves the others alone: with
  // stored preferences of 5, a click on the category 4 saves 1, and another click saves 5 again.
  // This needs a value to be a single bit. A disabled checkbox appears unticked whatever is
  // stored, and the stored bits stay as they are.
  return (
    <CheckboxInput
      name={`${setting}-${category.value}`}
      aria-label={`${name}: ${category.label}`}
      checked={!disabled && wantsCommunication(user, setting, category.value)}
      disabled={disabled}
      onChange={() =>
        dispatch(saveSettings({ [setting]: getCommunicationPreferences(user, setting) ^ category.value }))
      }
    />
  );
}

type SectionProps = {
  className: string;
  heading: string;
  categories: readonly CommunicationCategory[];
  channels: readonly Channel[];
};

const CommunicationSection = ({ className, heading, categories, channels }: SectionProps) => (
  <table className={`communication-section settings-section ${className}`}>
    <thead>
      <tr className="heading-row">
        <th>{heading}</th>
        {channels.map(({ name, disabled }) => (
          <th key={name} className={disabled ? 'toggle disabled' : 'toggle'}>
            {name}
          </th>
        ))}
      </tr>
    </thead>
    <tbody>
      {categories.map((category) => (
        <tr key={category.value} className="CommunicationPreferenceRow">
          <td>{category.label}</td>
          {channels.map((channel) => (
            <td key={channel.name} className="toggle">
              <ChannelCheckbox channel={channel} category={category} />
            </td>
          ))}
        </tr>
      ))}
    </tbody>
  </table>
);

export function AccountNotificationSettings() {
  const push = usePushPermission();
  const desktop: Channel = {
    setting: 'pushPreferences',
    name: 'Desktop',
    disabled: push.permission !== NOTIFICATION_PERMISSIONS.granted,
  };
  // Without a permission value the desktop column is left out entirely, whereas a permission that
  // isn't granted keeps the column but disables it. Email comes last in either case.
  const channels = push.permission ? [desktop, EMAIL] : [EMAIL];

  return (
    <SettingsPage title="Emails & notifications" className="AccountNotificationSettings">
      <CommunicationSection
        className="real-time"
        heading="We'll notify you when someone..."
        categories={REAL_TIME_COMMS_PREFERENCES}
        channels={channels}
      />
      <CommunicationSection
        className="delayed"
        heading="We'll send you..."
        categories={DELAYED_COMMS_PREFERENCES}
        channels={channels}
      />
      <PushNotificationsWarning {...push} />
    </SettingsPage>
  );
}

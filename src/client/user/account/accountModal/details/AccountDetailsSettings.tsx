import type { ReactNode } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { useReadOnlyOrEditable } from '#client/components/form/useReadOnlyOrEditable.ts';
import { Link } from '#client/routing/Link.tsx';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import {
  getCurrentUser,
  getCurrentUserNewEmail,
  isCurrentUserEmailVerified,
} from '#client/user/currentUserSelector.ts';
import { getFullName, getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { SettingsGroup, SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { EditableUserAvatar } from './EditableUserAvatar.tsx';
import { PasswordValidator } from './PasswordValidation.tsx';
import { ResetPasswordLink } from './ResetPasswordLink.tsx';
import { UserEmailForm } from './UserEmailForm.tsx';
import { UserNameForm } from './UserNameForm.tsx';
import './AccountDetailsSettings.scss';

type InlineSettingsFieldProps = { className: string; label: string; action: ReactNode; children: ReactNode };

const InlineSettingsField = ({ className, label, action, children }: InlineSettingsFieldProps) => (
  <div className={`InlineSettingsField editable-fields ${className}`}>
    <span className="secondary-text">{label}:</span>
    <div className="value field-container">{children}</div>
    {action}
  </div>
);

const ChangeButton = ({ subject, onClick }: { subject: string; onClick: () => void }) => (
  <LinkButton aria-label={`Change ${subject}`} onClick={onClick}>
    Change
  </LinkButton>
);

export function AccountDetailsSettings() {
  const user = useAppSelector(getCurrentUser);
  const isVerified = useAppSelector(isCurrentUserEmailVerified);
  const newEmail = useAppSelector(getCurrentUserNewEmail);
  const name = useReadOnlyOrEditable();
  const email = useReadOnlyOrEditable();

  if (email.isEditing) {
    return (
      <PasswordValidator purpose="changing the email address" onCancel={email.stopEditing}>
        {(password) => <UserEmailForm password={password} onDone={email.stopEditing} />}
      </PasswordValidator>
    );
  }

  return (
    <SettingsPage title="Account settings" className="AccountDetailsSettings">
      <EditableUserAvatar />
      {name.isEditing ? (
        <UserNameForm onDone={name.stopEditing} />
      ) : (
        <InlineSettingsField
          className="EditableUserName UserNameReadOnly"
          label="Name"
          action={<ChangeButton subject="name" onClick={name.startEditing} />}
        >
          {getFullName(user)}
        </InlineSettingsField>
      )}
      <InlineSettingsField
        className="UserEmailReadOnly"
        label="Email"
        action={<ChangeButton subject="email" onClick={email.startEditing} />}
      >
        {getUserEmail(user)}
        {(newEmail || !isVerified) && (
          <div className="verification secondary-text">
            {newEmail ? `${newEmail} is not verified yet.` : 'Not verified yet.'}{' '}
            <Link to={ROUTE_PATHS.VERIFICATION_REQUIRED}>Verify</Link>
          </div>
        )}
      </InlineSettingsField>
      <InlineSettingsField
        className="password"
        label="Password"
        action={<ResetPasswordLink className="Button LinkButton forgotten-password">Reset...</ResetPasswordLink>}
      >
        •••••••••
      </InlineSettingsField>
      <SettingsGroup label="Danger zone!" headingClassName="danger-heading">
        <p>
          <Link className="danger settings-button" to={ROUTE_PATHS.ACCOUNT_DELETION}>
            Delete your account...
          </Link>
        </p>
      </SettingsGroup>
    </SettingsPage>
  );
}

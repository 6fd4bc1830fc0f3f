import type { ReactNode } from 'react';
import { DecoyPassword, PasswordRow } from '#client/auth/modals/authFormParts.tsx';
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { formSubmissionExceptionHandler } from '#client/components/form/formSubmissionExceptionHandler.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import { userHasPassword } from '#common/users/utils/userPropertyUtils.ts';
import { LOGIN_PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { CancelButton, FormActions } from './accountFormParts.tsx';
import { ResetPasswordLink } from './ResetPasswordLink.tsx';

const FIELDS = [LOGIN_PASSWORD_FIELD];

const toFormErrors = formSubmissionExceptionHandler({ form: 'accountValidatePassword', sensitive: true });

type PasswordFormProps = {
  title: string;
  submitLabel: string;
  look?: 'danger';
  /** What the password is asked for, such as "changing the email address". */
  purpose: string;
  onSubmit: (password: string) => Promise<void>;
  onCancel: () => void;
  children?: ReactNode;
};

const NoPasswordWarning = ({ purpose, onCancel }: Pick<PasswordFormProps, 'purpose' | 'onCancel'>) => (
  <SettingsPage title="First, create a password" className="AccountModalNoPasswordWarning">
    <p className="introduction">This account uses Google Sign-In and does not have a password.</p>
    <p>Please use the 'reset password' button to create a password for this account before {purpose}.</p>
    <div className="account-form-actions">
      <CancelButton onClick={onCancel} />
      <ResetPasswordLink className="Button StyledButton primary">Reset password</ResetPasswordLink>
    </div>
  </SettingsPage>
);

/** A page that asks for the user's password before something is done. */
export function PasswordForm({ title, submitLabel, look, purpose, onSubmit, onCancel, children }: PasswordFormProps) {
  const hasPassword = useAppSelector((state) => userHasPassword(getCurrentUser(state)));
  if (!hasPassword) return <NoPasswordWarning purpose={purpose} onCancel={onCancel} />;

  return (
    <SettingsPage title={title} className="AccountModalPasswordValidator">
      {children}
      <FinalForm<{ password: string }>
        className="auth-form"
        fields={FIELDS}
        onSubmit={({ password }) => onSubmit(password).then(() => undefined, toFormErrors)}
      >
        {(form) => (
          <>
            <DecoyPassword />
            <PasswordRow
              className="password-field-container"
              field={LOGIN_PASSWORD_FIELD}
              label="To continue, please enter your password:"
              autoFocus
            />
            <FormActions form={form} label={submitLabel} look={look} onCancel={onCancel} />
          </>
        )}
      </FinalForm>
    </SettingsPage>
  );
}

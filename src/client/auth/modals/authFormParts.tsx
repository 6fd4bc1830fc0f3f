/*
 * Shared parts of the auth forms: rows for an email address and a password, a decoy password
 * input, and the closing row with error message and submit button. The two field rows wrap their
 * input in FinalField, which hands them the input's props and the error to display, while
 * SubmitRow takes the whole form state from the form's render function. What is typed as an email
 * address also goes to setTypedEmail, outside the form, so that another auth form can start with
 * it.
 */
import { type ComponentProps, type ReactNode, useState } from 'react';
import { EMAIL_FIELD } from '#common/validation/validationConstants.ts';
import type { FieldDefinition } from '#common/validation/validationTypes.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { AuthErrorMessage } from '../../components/form/AuthErrorMessage.tsx';
import { FinalField } from '../../components/form/FinalField.tsx';
import type { FinalFormState } from '../../components/form/FinalForm.tsx';
import { FormRow } from '../../components/form/FormRow.tsx';
import { FormInput } from '../../components/form/fields/FormInput.tsx';
import { VisibilityButton } from '../../components/form/fields/VisibilityButton.tsx';
import { shouldDisableSubmitButton } from '../../components/form/formState.ts';
import type { PrimaryError } from '../../components/form/formSubmissionExceptionHandler.ts';
import { isPlatformPhone, isPlatformTablet } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { setTypedEmail } from '../typedEmail.ts';

/** On a phone or tablet the keyboard would cover the form before it has been read. */
export function selectShouldFocusFirstField(state: RootState) {
  // Both checks must fail for the focus to be set: a tablet gets none, just like a phone.
  const platform = getPlatformDetailsSelector(state);
  return !isPlatformPhone(platform) && !isPlatformTablet(platform);
}

/**
 * The two spreads come first, so the onInput, maxLength, autoComplete and error written after them
 * win over props of the same name. The value "username" tells password managers that the address
 * is the login name to store with the password.
 */
export const EmailRow = (inputProps: Pick<ComponentProps<'input'>, 'autoFocus'>) => (
  <FinalField field={EMAIL_FIELD}>
    {({ input, display }) => (
      <FormRow name={input.name} label="Email address" error={display.error}>
        <FormInput
          {...input}
          {...inputProps}
          onInput={(event) => setTypedEmail(event.currentTarget.value)}
          maxLength={EMAIL_FIELD.maxLength}
          autoComplete="username"
          error={display.error}
        />
      </FormRow>
    )}
  </FinalField>
);

/**
 * The field's definition serves twice: it binds the row to the form's value and gives the input
 * its maxLength.
 */
type PasswordRowProps = {
  className?: string;
  field: FieldDefinition;
  label: string;
  /** A new password can be shown, to check it. */
  isNew?: boolean;
  autoFocus?: boolean;
  helper?: ReactNode;
};

/**
 * isNew decides two things: the autocomplete hint, which lets a password manager offer a fresh
 * password instead of the stored one, and whether the VisibilityButton is there. Without that
 * button nothing sets isVisible, so a current password stays masked.
 */
export function PasswordRow({ className, field, label, isNew, autoFocus, helper }: PasswordRowProps) {
  // Each row has its own switch and starts masked. Toggling changes the type of the same input, so
  // the typed value is kept.
  const [isVisible, setIsVisible] = useState(false);
  return (
    <FinalField field={field}>
      {({ input, meta, display }) => (
        <FormRow className={className} name={input.name} label={label} error={display.error} HelperElement={helper}>
          {/* biome-ignore lint/complexity/noUselessFragments: the two share one field of the row */}
          <>
            <FormInput
              {...input}
              type={isVisible ? 'text' : 'password'}
              maxLength={field.maxLength}
              autoComplete={isNew ? 'new-password' : 'current-password'}
              autoFocus={autoFocus}
              spellCheck={false}
              error={display.error}
            />
            {isNew && (
              <VisibilityButton
                isVisible={isVisible}
                isFocused={!!meta.active}
                onClick={() => setIsVisible(!isVisible)}
              />
            )}
          </>
        </FormRow>
      )}
    </FinalField>
  );
}

/** Takes a password that the browser remembers, which would otherwise be filled in unasked. */
export const DecoyPassword = () => (
  <input id="pwd" className="fake-password" tabIndex={-1} aria-hidden type="password" name="fakepasswordremembered" />
);

type SubmitRowProps<Values> = {
  form: FinalFormState<Values>;
  id: string;
  label: string;
  /** Shown until the form has an error of its own. */
  initialError?: PrimaryError;
};

/**
 * Before a failed submit the message is initialError; after one it is submitError, even if that is
 * empty. Either is hidden while a submit runs and once the form was edited after the last submit:
 * a refused login shows its error, and the first changed character hides it.
 */
export const SubmitRow = <Values,>({ form, id, label, initialError }: SubmitRowProps<Values>) => (
  <>
    <AuthErrorMessage
      primaryError={form.submitFailed ? form.submitError : initialError}
      hide={form.submitting || form.modifiedSinceLastSubmit}
    />
    <StyledButton
      id={id}
      type="submit"
      className="row primary"
      busy={form.submitting}
      disabled={shouldDisableSubmitButton(form)}
    >
      {label}
    </StyledButton>
  </>
);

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
import { isPlatformPhone, isPlatformTablet } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

/** On a phone or tablet the keyboard would cover the form before it has been read. */
export function selectShouldFocusFirstField(state: RootState) {
  const platform = getPlatformDetailsSelector(state);
  return !isPlatformPhone(platform) && !isPlatformTablet(platform);
}

export const EmailRow = (inputProps: Pick<ComponentProps<'input'>, 'autoFocus'>) => (
  <FinalField field={EMAIL_FIELD}>
    {({ input, display }) => (
      <FormRow name={input.name} label="Email address" error={display.error}>
        <FormInput
          {...input}
          {...inputProps}
          maxLength={EMAIL_FIELD.maxLength}
          autoComplete="username"
          error={display.error}
        />
      </FormRow>
    )}
  </FinalField>
);

type PasswordRowProps = {
  field: FieldDefinition;
  label: string;
  /** A new password can be shown, to check it. */
  isNew?: boolean;
  helper?: ReactNode;
};

export function PasswordRow({ field, label, isNew, helper }: PasswordRowProps) {
  const [isVisible, setIsVisible] = useState(false);
  return (
    <FinalField field={field}>
      {({ input, meta, display }) => (
        <FormRow name={input.name} label={label} error={display.error} HelperElement={helper}>
          {/* biome-ignore lint/complexity/noUselessFragments: the two share one field of the row */}
          <>
            <FormInput
              {...input}
              type={isVisible ? 'text' : 'password'}
              maxLength={field.maxLength}
              autoComplete={isNew ? 'new-password' : 'current-password'}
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

type SubmitRowProps<Values> = { form: FinalFormState<Values>; id: string; label: string };

export const SubmitRow = <Values,>({ form, id, label }: SubmitRowProps<Values>) => (
  <>
    <AuthErrorMessage primaryError={form.submitError} hide={form.submitting || form.modifiedSinceLastSubmit} />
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

import { FORM_ERROR } from 'final-form';
import { type ReactNode, useMemo, useState } from 'react';
import { getAmplitudeDeviceId } from '#client/analytics/analyticsGateway.ts';
import { FieldValidationMessages } from '#client/components/form/FieldValidationMessages.tsx';
import { FinalField } from '#client/components/form/FinalField.tsx';
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { FormRow } from '#client/components/form/FormRow.tsx';
import { CheckboxInput } from '#client/components/form/fields/CheckboxInput.tsx';
import { FormInput } from '#client/components/form/fields/FormInput.tsx';
import { getFieldMessageId } from '#client/components/form/formState.ts';
import { formSubmissionExceptionHandler } from '#client/components/form/formSubmissionExceptionHandler.ts';
import type { LocationQuery } from '#client/routing/locationUtils.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getResponseStatusCode, SERVICE_ERROR_PATH } from '#client/utils/errorUtil.ts';
import type { RegisterRequest } from '#common/api/authApi.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { REGISTRATION_FIELDS } from '#common/validation/validationConstants.ts';
import type { FieldDefinition, FieldError } from '#common/validation/validationTypes.ts';
import { register } from '../../authActions.ts';
import { getSocialOauthError } from '../../social/socialOauthError.ts';
import { getTypedEmail } from '../../typedEmail.ts';
import { DecoyPassword, EmailRow, PasswordRow, SubmitRow, selectShouldFocusFirstField } from '../authFormParts.tsx';
import type { Invitation } from '../invitation/useInvitation.ts';
import { getRegistrationOrigin } from './registrationValues.ts';
import { TermsAgreement } from './TermsAgreement.tsx';

const FORM_NAME = 'register';
const FORM_FIELDS = Object.values(REGISTRATION_FIELDS);
const { givenName, familyName, password, agreeToTerms, subscribeToProductUpdates, inviteCode } = REGISTRATION_FIELDS;

const handleRefusal = formSubmissionExceptionHandler({ form: FORM_NAME, sensitive: true });

/** Whoever runs the service closes sign-ups in the proxy before it, which has no words for it. */
function handleFailure(error: unknown) {
  const isClosed = getResponseStatusCode(error) === 403 && !propIn(SERVICE_ERROR_PATH, error);
  return isClosed ? { [FORM_ERROR]: { message: "New accounts can't be made here." } } : handleRefusal(error);
}

function NameRow() {
  const shouldFocus = useAppSelector(selectShouldFocusFirstField);
  return (
    <FinalField field={givenName} type="text">
      {(given) => (
        <FinalField field={familyName} type="text">
          {(family) => (
            <FormRow
              name={givenName.name}
              label="Your name"
              error={given.display.error}
              errors={[family.display.error]}
            >
              <FormInput
                {...given.input}
                placeholder="First name"
                autoComplete="given-name"
                autoFocus={shouldFocus}
                maxLength={givenName.maxLength}
                error={given.display.error}
              />
              <FormInput
                {...family.input}
                placeholder="Last name"
                aria-label="Last name"
                autoComplete="family-name"
                maxLength={familyName.maxLength}
                error={family.display.error}
              />
            </FormRow>
          )}
        </FinalField>
      )}
    </FinalField>
  );
}

const FieldMessage = ({ name, error }: { name: string; error?: FieldError }) => (
  <FieldValidationMessages id={getFieldMessageId(name)} sanitisedError={error} />
);

const ConsentRow = ({ field, children }: { field: FieldDefinition; children: ReactNode }) => (
  <FinalField<boolean> field={field}>
    {({ input: { name, checked, onChange }, display }) => (
      <div className="form-row">
        <CheckboxInput
          className="auth-checkbox"
          name={name}
          checked={checked}
          onChange={onChange}
          error={display.error}
          label={<label htmlFor={name}>{children}</label>}
        />
        <FieldMessage name={name} error={display.error} />
      </div>
    )}
  </FinalField>
);

export function RegisterForm({ query, invitation }: { query: LocationQuery; invitation: Invitation }) {
  const dispatch = useAppDispatch();
  const origin = useMemo(() => getRegistrationOrigin(query), [query]);
  const [typedEmail] = useState(getTypedEmail);
  const { hasAccount, isForOthers, isVoid } = invitation;
  const email = hasAccount ? typedEmail : (invitation.email ?? typedEmail);

  const handleSubmit = (values: RegisterRequest) =>
    dispatch(register({ ...values, amplitudeDeviceId: getAmplitudeDeviceId() })).then(() => undefined, handleFailure);

  return (
    <FinalForm<RegisterRequest>
      className="auth-form"
      fields={FORM_FIELDS}
      initialValues={{
        ...origin,
        ...(isVoid && { inviteCode: undefined }),
        email,
        agreeToTerms: false,
        subscribeToProductUpdates: false,
      }}
      keepDirtyOnReinitialize
      onSubmit={handleSubmit}
    >
      {(form) => (
        <>
          <DecoyPassword />
          {isVoid && (
            <p className="secondary-text">
              This invitation is no longer valid. If you have accepted it, log in. Otherwise, sign up with the address
              it was sent to and verify it to find what was shared with you.
            </p>
          )}
          {isForOthers && (
            <p className="secondary-text">
              The invitation was sent to {invitation.email}. If that is not your address, use your own.
            </p>
          )}
          <NameRow />
          <EmailRow />
          <PasswordRow field={password} label="Choose a password" isNew />
          <ConsentRow field={agreeToTerms}>
            <TermsAgreement />
          </ConsentRow>
          <ConsentRow field={subscribeToProductUpdates}>
            Send me occasional news & updates <span className="secondary-text">(optional)</span>
          </ConsentRow>
          <FinalField field={inviteCode}>
            {({ display }) => <FieldMessage name={inviteCode.name} error={display.error} />}
          </FinalField>
          <SubmitRow
            form={form}
            id={`${FORM_NAME}-submit`}
            label="Register"
            initialError={getSocialOauthError(query)}
          />
        </>
      )}
    </FinalForm>
  );
}

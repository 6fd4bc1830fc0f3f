import { useState } from 'react';
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { formSubmissionExceptionHandler } from '#client/components/form/formSubmissionExceptionHandler.ts';
import { Link } from '#client/routing/Link.tsx';
import { type LocationQuery, withQuery } from '#client/routing/locationUtils.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { Credentials } from '#common/api/accountApi.ts';
import { LOGIN_FIELDS, LOGIN_PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import { login } from '../../authActions.ts';
import { getSocialOauthError, withoutOauthError } from '../../social/socialOauthError.ts';
import { getTypedEmail } from '../../typedEmail.ts';
import { DecoyPassword, EmailRow, PasswordRow, SubmitRow, selectShouldFocusFirstField } from '../authFormParts.tsx';

const LOGIN_FORM_NAME = 'login';

const handleRefusal = formSubmissionExceptionHandler({ form: LOGIN_FORM_NAME, sensitive: true });

type LoginFormProps = {
  query: LocationQuery;
  /** It leaves the keys alone then: somebody may be in the middle of a sentence. */
  opensByItself?: boolean;
};

export function LoginForm({ query, opensByItself }: LoginFormProps) {
  const dispatch = useAppDispatch();
  const shouldFocus = useAppSelector(selectShouldFocusFirstField) && !opensByItself;
  const [typedEmail] = useState(getTypedEmail);
  const socialError = getSocialOauthError(query);
  const resetLink = (
    <Link to={withQuery(ROUTE_PATHS.FORGOTTEN_PASSWORD, withoutOauthError(query))}>Forgot your password?</Link>
  );

  const handleSubmit = ({ email, password }: Credentials) =>
    dispatch(login(email, password)).then(() => undefined, handleRefusal);

  return (
    <FinalForm<Credentials>
      initialValues={{ email: typedEmail }}
      name={LOGIN_FORM_NAME}
      className="auth-form"
      fields={LOGIN_FIELDS}
      onSubmit={handleSubmit}
    >
      {(form) => (
        <>
          {socialError && <DecoyPassword />}
          <EmailRow autoFocus={shouldFocus} />
          <PasswordRow field={LOGIN_PASSWORD_FIELD} label="Password" helper={resetLink} />
          <SubmitRow form={form} id={`${LOGIN_FORM_NAME}-submit`} label="Log in" initialError={socialError} />
        </>
      )}
    </FinalForm>
  );
}

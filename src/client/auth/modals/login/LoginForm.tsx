import { LOGIN_FIELDS, LOGIN_PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import { FinalForm } from '../../../components/form/FinalForm.tsx';
import { formSubmissionExceptionHandler } from '../../../components/form/formSubmissionExceptionHandler.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { login } from '../../authActions.ts';
import { EmailRow, PasswordRow, SubmitRow, selectShouldFocusFirstField } from '../authFormParts.tsx';

const LOGIN_FORM_NAME = 'login';

type LoginValues = { email: string; password: string };

const handleRefusal = formSubmissionExceptionHandler({ form: LOGIN_FORM_NAME, sensitive: true });

export function LoginForm() {
  const dispatch = useAppDispatch();
  const shouldFocus = useAppSelector(selectShouldFocusFirstField);

  const handleSubmit = ({ email, password }: LoginValues) =>
    dispatch(login(email, password)).then(() => undefined, handleRefusal);

  return (
    <FinalForm name={LOGIN_FORM_NAME} className="auth-form" fields={LOGIN_FIELDS} onSubmit={handleSubmit}>
      {(form) => (
        <>
          <EmailRow autoFocus={shouldFocus} />
          <PasswordRow field={LOGIN_PASSWORD_FIELD} label="Password" />
          <SubmitRow form={form} id={`${LOGIN_FORM_NAME}-submit`} label="Log in" />
        </>
      )}
    </FinalForm>
  );
}

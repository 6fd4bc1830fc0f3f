/*
 * Asks for a new email address and sends it together with the password that the parent passes in.
 * When the change succeeds, `onDone` is called; when it is rejected, `toFormErrors` turns the
 * failure into what the form gets back from its submit.
 */
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { formSubmissionExceptionHandler } from '#client/components/form/formSubmissionExceptionHandler.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { EMAIL_FIELD } from '#common/validation/validationConstants.ts';
import { changeEmail } from '../../accountActions.ts';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { FormActions, TextRow } from './accountFormParts.tsx';

/**
 * Kept outside the component, so that the form is given the same array on every render.
 */
const FIELDS = [EMAIL_FIELD];

const toFormErrors = formSubmissionExceptionHandler({ form: 'accountEmail', sensitive: true });

export function UserEmailForm({ password, onDone }: { password: string; onDone: () => void }) {
  const dispatch = useAppDispatch();
  // `void onDone()` makes the success branch resolve to undefined, so nothing that `onDone`
  // returns can reach the form as a submit result. `toFormErrors` is the second argument of
  // `then`, so it handles a failed change but not an error thrown by `onDone`.
  const save = ({ email }: { email: string }) =>
    dispatch(changeEmail({ email, password })).then(() => void onDone(), toFormErrors);

  return (
    <SettingsPage title="Change your email address">
      <p>
        We'll send a link to the new address. It counts once you have verified it. Your other devices will be logged
        out.
      </p>
      <FinalForm fields={FIELDS} onSubmit={save}>
        {(form) => (
          <>
            <TextRow field={EMAIL_FIELD} label="New email address" autoComplete="email" autoFocus />
            <FormActions form={form} label="Save" onCancel={onDone} />
          </>
        )}
      </FinalForm>
    </SettingsPage>
  );
}

/*
 * Edits the user's first and last name, starting from the values in the store. Submitting
 * dispatches the change and calls `onDone` in the same step, without waiting for a result, so the
 * form can close at once.
 */
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import { getFamilyName, getGivenName } from '#common/users/utils/userPropertyUtils.ts';
import { REGISTRATION_FIELDS } from '#common/validation/validationConstants.ts';
import { changeName } from '../../accountActions.ts';
import { FormActions, TextRow } from './accountFormParts.tsx';

const { givenName, familyName } = REGISTRATION_FIELDS;
const FIELDS = [givenName, familyName];

export function UserNameForm({ onDone }: { onDone: () => void }) {
  const dispatch = useAppDispatch();
  const user = useAppSelector(getCurrentUser);
  // The fallbacks give both inputs a string to start with, even for a user who lacks one of the
  // names. The shape of this object is also the type of the values that `save` receives.
  const initialValues = { givenName: getGivenName(user) ?? '', familyName: getFamilyName(user) ?? '' };

  // Returns nothing, so the form has no promise to wait for and gets no submit errors from here.
  function save(values: typeof initialValues) {
    dispatch(changeName(values));
    onDone();
  }

  return (
    <FinalForm
      className="UserNameForm EditableUserName editable-fields is-editing"
      fields={FIELDS}
      initialValues={initialValues}
      onSubmit={save}
    >
      {(form) => (
        <>
          <div className="names">
            <TextRow field={givenName} label="First name" autoComplete="given-name" autoFocus />
            <TextRow field={familyName} label="Last name" autoComplete="family-name" />
          </div>
          <FormActions form={form} label="Save" onCancel={onDone} />
        </>
      )}
    </FinalForm>
  );
}

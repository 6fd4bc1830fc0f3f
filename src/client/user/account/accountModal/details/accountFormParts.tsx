/*
 * Supplies the parts that the account forms are put together from. `TextRow` binds a labelled text
 * input to a form field and hands the field's state to both the row and the input. `FormActions`
 * ends a form: it reads the form's state to show the error of the last submit and to steer the
 * submit button, and places `CancelButton` beside it.
 */
import type { ComponentProps } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { AuthErrorMessage } from '#client/components/form/AuthErrorMessage.tsx';
import { FinalField } from '#client/components/form/FinalField.tsx';
import type { FinalFormState } from '#client/components/form/FinalForm.tsx';
import { FormRow } from '#client/components/form/FormRow.tsx';
import { FormInput } from '#client/components/form/fields/FormInput.tsx';
import { shouldDisableSubmitButton } from '#client/components/form/formState.ts';
import type { FieldDefinition } from '#common/validation/validationTypes.ts';
import './accountFormParts.scss';

type TextRowProps = Pick<ComponentProps<'input'>, 'autoFocus' | 'autoComplete'> & {
  field: FieldDefinition;
  label: string;
};

/** Blanks at the start go as they are typed: alone, they would pass for a value. */
const trimStart = (text: string) => text.trimStart();

/**
 * `inputProps` comes after `input` in the spread and would win over it, but its type admits just
 * `autoFocus` and `autoComplete`, so a caller can't replace the field's value or handlers.
 */
export const TextRow = ({ field, label, ...inputProps }: TextRowProps) => (
  <FinalField field={field} type="text" parse={trimStart}>
    {({ input, display }) => (
      <FormRow name={input.name} label={label} error={display.error}>
        <FormInput {...input} {...inputProps} maxLength={field.maxLength} spellCheck={false} error={display.error} />
      </FormRow>
    )}
  </FinalField>
);

/** Keeps the focus in the field: leaving it would show its error, and move the button away under the pointer. */
export const CancelButton = ({ onClick }: { onClick: () => void }) => (
  <StyledButton onMouseDown={(event) => event.preventDefault()} onClick={onClick}>
    Cancel
  </StyledButton>
);

type FormActionsProps<Values> = {
  form: FinalFormState<Values>;
  label: string;
  look?: 'primary' | 'danger';
  onCancel: () => void;
};

/**
 * The error of the last submit is hidden while a new one runs and once a value has changed,
 * because it no longer applies to what the fields hold. The comma in `<Values,>` keeps the TSX
 * parser from reading the type parameter as a tag.
 */
export const FormActions = <Values,>({ form, label, look = 'primary', onCancel }: FormActionsProps<Values>) => (
  <>
    <AuthErrorMessage primaryError={form.submitError} hide={form.submitting || form.modifiedSinceLastSubmit} />
    <div className="account-form-actions">
      <CancelButton onClick={onCancel} />
      <StyledButton type="submit" className={look} busy={form.submitting} disabled={shouldDisableSubmitButton(form)}>
        {label}
      </StyledButton>
    </div>
  </>
);

import type { SubmissionErrors, ValidationErrors } from 'final-form';
import type { KeyboardEvent, ReactNode, SyntheticEvent } from 'react';
import { type FormProps, type FormRenderProps, Form as FormState } from 'react-final-form';
import type { FieldDefinition } from '#common/validation/validationTypes.ts';
import { validateFields } from '#common/validation/validationUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import { Form } from './Form.tsx';

export type FinalFormState<Values> = FormRenderProps<Values> & { display: { errors: ValidationErrors } };

type FinalFormProps<Values> = Pick<FormProps<Values>, 'initialValues' | 'keepDirtyOnReinitialize' | 'validate'> & {
  fields: readonly FieldDefinition[];
  /** Catches its own failure and returns what `formSubmissionExceptionHandler` makes of it. */
  onSubmit: (values: Values) => SubmissionErrors | Promise<SubmissionErrors> | Promise<void> | void;
  name?: string;
  className?: string;
  children: (state: FinalFormState<Values>) => ReactNode;
};

/** The values live in the form alone, so a typed password never enters the store. */
export function FinalForm<Values extends Record<string, unknown>>(props: FinalFormProps<Values>) {
  const { fields, onSubmit, name, className, children, ...options } = props;

  // Every field is validated again here, because the fields' own validation holds some errors back.
  async function submitIfValid(values: Values) {
    const errors = validateFields(fields)(values);
    return Object.keys(errors).length > 0 ? errors : ((await onSubmit(values)) ?? undefined);
  }

  function renderForm(state: FormRenderProps<Values>) {
    const { submitting, submitErrors, modifiedSinceLastSubmit } = state;
    const errors = submitErrors && !modifiedSinceLastSubmit ? submitErrors : state.errors;

    async function handleSubmit(event: SyntheticEvent<HTMLFormElement>) {
      const form = event.currentTarget;
      await state.handleSubmit(event);
      // The next frame may come before the refusal shows.
      requestAnimationFrame(() => setTimeout(() => form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()));
    }

    /** With its button disabled, the browser would not submit the form, and so nothing would say what is wrong. */
    function handleKeyDown(event: KeyboardEvent<HTMLFormElement>) {
      const isReturn = event.key === 'Enter' && event.target instanceof HTMLInputElement;
      if (!isReturn || !state.hasValidationErrors || event.defaultPrevented || isForInputMethod(event.nativeEvent))
        return;
      event.preventDefault();
      event.currentTarget.requestSubmit();
    }

    return (
      <Form
        name={name}
        className={classNames(className, { submitting })}
        noValidate
        onKeyDown={handleKeyDown}
        onSubmit={handleSubmit}
      >
        {children({ ...state, display: { errors } })}
      </Form>
    );
  }

  return <FormState<Values> {...options} onSubmit={submitIfValid} render={renderForm} />;
}

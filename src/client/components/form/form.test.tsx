import { inspect } from 'node:util';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LOGIN_FIELDS, PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import type { FieldDefinition } from '#common/validation/validationTypes.ts';
import { fieldError } from '#common/validation/validators/fieldError.ts';
import { logger } from '../../logger/logger.ts';
import { AuthErrorMessage } from './AuthErrorMessage.tsx';
import { FieldValidationMessages } from './FieldValidationMessages.tsx';
import { FinalField } from './FinalField.tsx';
import { FinalForm } from './FinalForm.tsx';
import { FormRow } from './FormRow.tsx';
import { FormInput } from './fields/FormInput.tsx';
import { shouldDisableSubmitButton } from './formState.ts';
import { formSubmissionExceptionHandler } from './formSubmissionExceptionHandler.ts';

const PASSWORD = 'hunter2-secret';
const refusal = (status: number, error: object) => ({ response: { status, data: { error } } });
const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name);
const submitButton = () => screen.getByRole<HTMLButtonElement>('button');

function renderForm(failure: object, values: object, fields: readonly FieldDefinition[] = LOGIN_FIELDS) {
  const onSubmit = vi.fn(() => formSubmissionExceptionHandler({ form: 'login', sensitive: true })(failure));
  render(
    <FinalForm fields={fields} initialValues={{ ...values }} onSubmit={onSubmit}>
      {(form) => (
        <>
          {fields.map((definition) => (
            <FinalField key={definition.name} field={definition}>
              {({ input, display }) => (
                <FormRow name={input.name} label={input.name} error={display.error}>
                  <FormInput {...input} error={display.error} />
                </FormRow>
              )}
            </FinalField>
          ))}
          <AuthErrorMessage primaryError={form.submitError} hide={form.modifiedSinceLastSubmit} />
          <button type="submit" disabled={shouldDisableSubmitButton(form)} />
        </>
      )}
    </FinalForm>,
  );
  return onSubmit;
}

async function submitForm(failure: object, values: object = { email: 'mira@example.com', password: PASSWORD }) {
  const onSubmit = renderForm(failure, values);
  await userEvent.click(submitButton());
  return onSubmit;
}

beforeEach(() => void vi.spyOn(logger, 'error').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

it('shows a message only after the click that took the focus from the field, so that nothing moves before', async () => {
  const { rerender } = render(<FieldValidationMessages />);
  fireEvent.pointerDown(document.body);
  rerender(<FieldValidationMessages sanitisedError={fieldError('length', 'Too short')} />);
  expect(screen.queryByRole('alert')).toBeNull();
  fireEvent.pointerUp(document.body);
  expect((await screen.findByRole('alert')).textContent).toBe('Too short');
});

it('refuses a missing value, moves the focus there and waits for a change', async () => {
  const onSubmit = await submitForm({}, { email: 'mira@example.com' });

  expect(onSubmit).not.toHaveBeenCalled();
  await waitFor(() => expect(document.activeElement).toBe(field('password')));
  expect(submitButton().disabled).toBe(true);

  await userEvent.keyboard('x');
  expect(field('password').hasAttribute('aria-invalid')).toBe(false);
  expect(submitButton().disabled).toBe(false);
});

it('says what is wrong when Return is pressed while the button is disabled', async () => {
  renderForm({}, {}, [PASSWORD_FIELD]);
  await userEvent.type(field('password'), 'short');
  expect(submitButton().disabled).toBe(true);
  expect(screen.queryByRole('alert')).toBeNull();

  // `userEvent` would submit the form by itself, as no browser does then.
  fireEvent.keyDown(field('password'), { key: 'Enter' });
  expect((await screen.findByRole('alert')).textContent).toBe('Must be at least 6 characters');
});

it("shows the service's message at the field that it names, keeping what was typed", async () => {
  // The next frame may come before the refusal shows.
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((callback) => {
    callback(0);
    return 0;
  });
  await submitForm(refusal(400, { code: 'INVALID', message: 'Invalid', details: { email: { message: 'Taken' } } }));

  expect(screen.getByRole('alert').textContent).toBe('Taken');
  expect(screen.getByRole('textbox', { description: 'Taken' })).toBe(field('email'));
  await waitFor(() => expect(document.activeElement).toBe(field('email')));
  expect(field('password').value).toBe(PASSWORD);

  await userEvent.type(field('email'), 'm');
  expect(screen.queryByRole('alert')).toBeNull();
});

it.each([
  [refusal(401, { message: 'Wrong password' }), 'Wrong password'],
  [refusal(500, { message: 'SQL broke' }), 'Sorry, something went wrong.'],
  [refusal(403, { code: 'EMBARGOED_IP', message: 'No' }), 'Your country or region is restricted'],
  [refusal(400, { code: 'INVALID', message: 'Names no field' }), 'Names no field'],
  [
    refusal(400, { code: 'INVALID', message: 'Both', details: { email: {} }, inner: { showPrimaryError: true } }),
    'Both',
  ],
  [{ message: 'Network Error' }, "We couldn't connect"],
  [{}, 'An unknown error occurred.'],
])('explains the failure %j with "%s"', async (failure, text) => {
  await submitForm(failure);
  expect(screen.getByRole('alert').textContent).toContain(text);
});

it.each(['INVALID', 'SERVER_ERROR'])('lets no password into the log or a report (%s)', async (code) => {
  const details = { password: { value: PASSWORD } };
  await submitForm({ config: { data: PASSWORD }, ...refusal(400, { code, details }) });

  const logged = inspect(vi.mocked(logger.error).mock.calls, { depth: null });
  expect(logged).toContain('login submission error');
  expect(logged).not.toContain(PASSWORD);
});

it.each([
  [{ message: 'Network Error' }, 2],
  [refusal(503, {}), 2],
  [refusal(429, {}), 2],
  [refusal(401, { message: 'Wrong password' }), 1],
  [refusal(400, { code: 'INVALID', details: { email: { message: 'Taken' } } }), 1],
])('after the failure %j, a second click on the unchanged form makes %i submissions', async (failure, count) => {
  const onSubmit = await submitForm(failure);
  await userEvent.click(submitButton());
  expect(onSubmit).toHaveBeenCalledTimes(count);
});

import { expect, it } from 'vitest';
import { AppError, isAppError } from './AppError.ts';
import { FileValidationError } from './FileValidationError.ts';
import { LimitExceededError } from './LimitExceededError.ts';
import { ValidationError } from './ValidationError.ts';

it('is a bad request by default and keeps further options as its inner record', () => {
  const error = new AppError({ message: 'No', code: 'LOCKED', type: 'user', displayMessage: 'Locked' });
  expect(error).toMatchObject({ name: 'ApplicationError', status: 400, message: 'No', code: 'LOCKED' });
  expect(error.inner).toEqual({ type: 'user', displayMessage: 'Locked' });
});

it.each([
  [{ field: 'a', value: 1 }, { a: { type: 'ERROR', message: 'Wrong', value: 1 } }],
  [
    { field: 'a', fields: ['b', ''], showPrimaryError: true },
    { a: { type: 'ERROR' }, b: { type: 'ERROR' } },
  ],
  [{ field: 'a', details: { own: true } }, { own: true }],
])('describes the wrong fields of %j', (options, details) => {
  const error = new ValidationError({ message: 'Wrong', status: 500, ...options });
  expect(error).toMatchObject({ code: 'INVALID', status: 400 });
  expect(error.details).toEqual(details);
});

it('tells its own errors from refused files and plain errors', () => {
  const refusedFile = new FileValidationError({ code: 'NO_FILE', message: 'No file' });
  expect([new LimitExceededError(), refusedFile, new Error()].map(isAppError)).toEqual([true, false, false]);
});

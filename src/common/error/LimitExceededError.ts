import { AppError, type AppErrorOptions } from './AppError.ts';

export class LimitExceededError extends AppError {
  constructor(options: AppErrorOptions = {}) {
    super({ ...options, name: 'LimitExceededError' });
  }
}

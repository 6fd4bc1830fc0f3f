const FileValidationErrorCodes = {
  MAX_SIZE: 'MAX_SIZE',
  INVALID_TYPE: 'INVALID_TYPE',
  NO_FILE: 'NO_FILE',
  NO_FILENAME: 'NO_FILENAME',
  INVALID_FILENAME: 'INVALID_FILENAME',
  INVALID_EXTENSION: 'INVALID_EXTENSION',
} as const;

export type FileValidationErrorCode = keyof typeof FileValidationErrorCodes;

type FileValidationErrorOptions = {
  code: FileValidationErrorCode;
  message: string;
  explanation?: string;
  details?: Record<string, unknown>;
};

/** Why a chosen file is refused before its upload. */
export class FileValidationError extends Error {
  static readonly type = 'VALIDATION';

  readonly error = true;
  readonly code: FileValidationErrorCode;
  /** A shorter text for the user. */
  readonly explanation: string | undefined;
  readonly details: Record<string, unknown> | undefined;

  constructor({ code, message, explanation, details }: FileValidationErrorOptions) {
    super(message);
    this.code = code;
    this.explanation = explanation;
    this.details = details;
  }
}

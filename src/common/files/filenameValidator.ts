import { FileValidationError, type FileValidationErrorCode } from '../error/FileValidationError.ts';
import { BLOCKED_FILE_EXTENSIONS, BLOCKED_FILENAMES } from './fileConstants.ts';
import { getFileExtension } from './fileTypeUtils.ts';

const refuse = (code: FileValidationErrorCode, message: string) => new FileValidationError({ code, message });

export function validateFilename(name: string) {
  const extension = getFileExtension(name);
  if (!name) return refuse('NO_FILENAME', 'A filename must be provided');
  if (BLOCKED_FILENAMES.includes(name)) return refuse('INVALID_FILENAME', `The filename "${name}" is not allowed`);
  if (name.lastIndexOf('.') === 0) return refuse('INVALID_FILENAME', 'Dot files are not allowed');
  return BLOCKED_FILE_EXTENSIONS.includes(extension)
    ? refuse('INVALID_EXTENSION', `.${extension} files are not supported`)
    : null;
}

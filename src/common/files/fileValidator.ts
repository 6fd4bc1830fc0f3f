import { FileValidationError, type FileValidationErrorCode } from '../error/FileValidationError.ts';
import {
  BLOCKED_FILE_EXTENSIONS,
  BLOCKED_FILENAMES,
  DEFAULT_FILE_MAX_SIZE,
  IMAGE_ELEMENT_MIME_PATTERN,
} from './fileConstants.ts';
import { FileType } from './fileKinds.ts';
import { getFileSizeForDisplay } from './fileSizeUtils.ts';
import { getFileExtension, lookupTypeDefinition } from './fileTypeUtils.ts';

/** `type` is the MIME type: the declared one, or else the sniffed one. */
type FileFacts = { name: string; type: string; size: number };

const refuse = (code: FileValidationErrorCode, message: string) => new FileValidationError({ code, message });

export const isFileCompatibleWithImageElement = ({ type }: Pick<FileFacts, 'type'>) =>
  IMAGE_ELEMENT_MIME_PATTERN.test(type);

function validateFilename(name: string) {
  const extension = getFileExtension(name);
  if (!name) return refuse('NO_FILENAME', 'A filename must be provided');
  if (BLOCKED_FILENAMES.includes(name)) return refuse('INVALID_FILENAME', `The filename "${name}" is not allowed`);
  if (name.lastIndexOf('.') === 0) return refuse('INVALID_FILENAME', 'Dot files are not allowed');
  return BLOCKED_FILE_EXTENSIONS.includes(extension)
    ? refuse('INVALID_EXTENSION', `.${extension} files are not supported`)
    : null;
}

function validateFileSize({ name, size }: FileFacts) {
  const { type, maxSize: max = DEFAULT_FILE_MAX_SIZE } = lookupTypeDefinition(name);
  if (size <= max) return null;

  const explanation = `The maximum .${getFileExtension(name)} size is ${getFileSizeForDisplay(max)}`;
  const message = `${explanation}, this file is ${getFileSizeForDisplay(size)}`;
  return new FileValidationError({ code: 'MAX_SIZE', message, explanation, details: { type, max, actual: size } });
}

/** Why the file may not be uploaded, or null. */
export const validateFile = (file: FileFacts) => validateFilename(file.name) ?? validateFileSize(file);

/** Why the file may not be uploaded as a picture, or null. */
export function validateImageFile(file: FileFacts) {
  if (isFileCompatibleWithImageElement(file)) return validateFileSize(file);
  return new FileValidationError({
    code: 'INVALID_TYPE',
    message: 'Sorry, this file type is not supported',
    explanation: 'You can upload PNGs, WEBPs, JPEGs and GIFs',
    details: { type: FileType.IMAGE, expected: 'image/*', actual: file.type },
  });
}

import { FileValidationError } from '../error/FileValidationError.ts';
import { DEFAULT_FILE_MAX_SIZE, IMAGE_ELEMENT_MIME_PATTERN } from './fileConstants.ts';
import { FileType } from './fileKinds.ts';
import { validateFilename } from './filenameValidator.ts';
import { getFileSizeForDisplay } from './fileSizeUtils.ts';
import { getFileExtension, lookupTypeDefinitionsByExtension } from './fileTypeUtils.ts';

/** `type` is the MIME type: the declared one, or else the sniffed one. */
type FileFacts = { name: string; type: string; size: number };

export const isFileCompatibleWithImageElement = ({ type }: Pick<FileFacts, 'type'>) =>
  IMAGE_ELEMENT_MIME_PATTERN.test(type);

function validateFileSize({ name, size }: FileFacts) {
  const extension = getFileExtension(name);
  const { type, maxSize: max = DEFAULT_FILE_MAX_SIZE } = lookupTypeDefinitionsByExtension(extension);
  if (size <= max) return null;

  const explanation = `The maximum .${extension} size is ${getFileSizeForDisplay(max)}`;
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

import { expect, it } from 'vitest';
import { MAX_IMAGE_SIZE } from './fileConstants.ts';
import { getFileSizeForDisplay } from './fileSizeUtils.ts';
import { lookupImageMagicBytes } from './fileTypeInferenceUtils.ts';
import { lookupTypeDefinition } from './fileTypeUtils.ts';
import { validateFile, validateImageFile } from './fileValidator.ts';

it.each([
  ['Scan.JPG', 'IMAGE'],
  ['backup.tar.gz', 'ZIP'],
  ['.pdf', 'GENERIC'],
  ['pdf', 'GENERIC'],
  ['plan.', 'GENERIC'],
])('takes %s for a file of kind %s', (name, type) => {
  expect(lookupTypeDefinition(name).type).toBe(type);
});

it.each([
  ['\x89PNG', 'image/png'],
  ['\xff\xd8\xff\xe1', 'image/jpeg'],
  ['RIFF1234WEBP', 'image/webp'],
  ['RIFF1234WAVE', undefined],
  ['GI', undefined],
])('sniffs %j as %s', (head, type) => {
  expect(lookupImageMagicBytes(Uint8Array.from(head, (character) => character.charCodeAt(0)))).toBe(type);
});

it.each([
  [499, '499 B'],
  [500, '1 KB'],
  [950_000, '950 KB'],
  [960_000, '1.0 MB'],
  [123_456_789, '123 MB'],
])('shows %i bytes as %s', (bytes, text) => {
  expect(getFileSizeForDisplay(bytes)).toBe(text);
});

it.each([
  ['', 1, 'A filename must be provided'],
  ['Thumbs.db', 1, 'The filename "Thumbs.db" is not allowed'],
  ['.env', 1, 'Dot files are not allowed'],
  ['.env.txt', 1, undefined],
  ['setup.EXE', 1, '.exe files are not supported'],
  ['scan.tif', MAX_IMAGE_SIZE, undefined],
  ['scan.tif', MAX_IMAGE_SIZE + 1e6, 'The maximum .tif size is 50.0 MB, this file is 51.0 MB'],
])('judges %j of %i bytes: %s', (name, size, message) => {
  expect(validateFile({ name, size, type: '' })?.message).toBe(message);
});

it('refuses as a picture what an image element cannot show, whatever its name', () => {
  expect(validateImageFile({ name: 'scan.png', size: 1, type: 'image/tiff' })?.code).toBe('INVALID_TYPE');
});

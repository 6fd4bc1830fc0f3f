import { Map as ImMap } from 'immutable';
import { expect, it } from 'vitest';
import { getFileName } from '../files/fileTypeUtils.ts';
import { getLinksFromText, isOnlyLinkText } from './getLinksFromText.ts';
import { getQueryRegex, QueryMatchMode } from './getQueryRegex.ts';
import { getTextParts } from './getTextParts.ts';
import { sortByString } from './sortUtil.ts';
import { slugify, truncate } from './stringUtil.ts';

it.each([
  ['cafe', 'WORD', 'CAFÉ', true],
  ['café', 'WORD', 'cafe', false],
  ['cafe\u0301', 'WORD', 'Café', true],
  ['resume', 'WORD', 'Re\u0301sume\u0301.pdf', true],
  ['мой', 'WORD', 'Мои\u0306 план', true],
  ['red car', 'WORD', 'red', true],
  ['red car', 'PHRASE', 'red', false],
  ['red   car', 'PHRASE', 'a red car', true],
  ['a.b', 'WORD', 'axb', false],
  ['[c++', 'WORD', '[C++]', true],
] as const)('searches %j by %s in %j: %s', (query, mode, text, expected) => {
  expect(getQueryRegex(query, QueryMatchMode[mode]).test(text)).toBe(expected);
});

it('cuts a text at its matches, given in any order and form', () => {
  const ranges = [ImMap({ offset: 7, length: 2 }), { offset: 0, length: 3 }];
  expect(getTextParts({ text: 'Ann or Bo!', ranges }).map(({ text, isMatch }) => [text, isMatch])).toEqual([
    ['Ann', true],
    [' or ', false],
    ['Bo', true],
    ['!', false],
  ]);
});

it('finds links under every top-level domain', () => {
  expect(getLinksFromText('a.photography, пример.рф, ann@example.org')).toEqual([
    'http://a.photography',
    'http://пример.рф',
    'mailto:ann@example.org',
  ]);
  expect(['https://example.org', 'example.org'].map(isOnlyLinkText)).toEqual([true, false]);
});

it.each([
  ['short', 5, 'short'],
  ['ab👩‍👩‍👧cd', 8, 'ab…'],
  ['ab🇳🇿🇳🇿', 9, 'ab🇳🇿…'],
  ['cafe\u0301s', 5, 'caf…'],
])('shortens %j to %i between whole characters', (text, maxLength, expected) => {
  expect(truncate(text, maxLength)).toBe(expected);
});

it.each([
  ["Zoë's Café / 2024 ❤️", 'zoes-cafe-2024'],
  ['Мой план', 'мой-план'],
])('makes a slug of %j', (title, slug) => {
  expect(slugify(title)).toBe(slug);
});

it.each([
  ['photo.PNG', 'image/jpeg', 'photo.PNG'],
  ['logo', 'image/svg+xml', 'logo.svg'],
  ['notes.xyz', 'text/plain', 'notes.xyz.plain'],
  ['notes', undefined, 'notes'],
])('uploads %s of type %s as %s', (name, type, expected) => {
  expect(getFileName({ name }, type)).toBe(expected);
});

it('sorts accented letters among the plain ones and empty texts last', () => {
  expect(['', 'Zoo', 'école', 'abc'].sort(sortByString((text) => text))).toEqual(['abc', 'école', 'Zoo', '']);
});

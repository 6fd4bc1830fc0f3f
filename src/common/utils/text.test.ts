import { Map as ImMap } from 'immutable';
import { expect, it } from 'vitest';
import { getFileName } from '../files/fileTypeUtils.ts';
import { fold } from './foldText.ts';
import { getLinksFromText, isOnlyLinkText } from './getLinksFromText.ts';
import { getQueryRegex, QueryMatchMode } from './getQueryRegex.ts';
import { getTextParts } from './getTextParts.ts';
import { sortByString } from './sortUtil.ts';
import { splitByMatches } from './splitByMatches.ts';
import { slugify, truncate } from './stringUtil.ts';

it.each([
  ['red car', 'WORD', 'red', true],
  ['red car', 'PHRASE', 'red', false],
  ['red   car', 'PHRASE', 'a red car', true],
  ['a.b', 'WORD', 'axb', false],
  ['[c++', 'WORD', '[C++]', true],
] as const)('searches %j by %s in %j: %s', (query, mode, text, expected) => {
  expect(getQueryRegex(query, QueryMatchMode[mode]).test(fold(text))).toBe(expected);
});

it.each([
  ['cafe', 'Le CAFÉ.', 'CAFÉ'],
  ['café', 'cafe', 'cafe'],
  ['resume', 'Re\u0301sume\u0301.pdf', 'Re\u0301sume\u0301'],
  ['мой', 'Мои\u0306 план', 'Мои\u0306'],
  ['tieng viet', 'Tôi nói tiếng Việt, đúng', 'tiếng Việt'],
  ['dung', 'Tôi nói tiếng Việt, đúng', 'đúng'],
  ['strasse', 'Lange Straße 5', 'Straße'],
  ['كتاب فارسي', 'یک کتاب فارسی', 'کتاب فارسی'],
  ['مدرسه', 'المدرسة الكبرى', 'مدرسة'],
  ['sa', 'Fußabdruck', 'ßa'],
  ['s', 'Fuß', 'ß'],
  ['lodz', 'ŁÓDŹ', 'ŁÓDŹ'],
  ['istanbul ışık', 'İSTANBUL IŞIK', 'İSTANBUL IŞIK'],
  ['abc 12', '表ＡＢＣ　１２', 'ＡＢＣ　１２'],
  ['ガス', '都市ｶﾞｽ', 'ｶﾞｽ'],
  ['かき', 'かぎ', undefined],
  ['가', '각', undefined],
  ['한국', '한국어'.normalize('NFD'), '한국'.normalize('NFD')],
  ['محمد', 'كتب مُحَمَّد اليوم', 'مُحَمَّد'],
  ['שלום', 'אמר שָׁלוֹם', 'שָׁלוֹם'],
  ['ที่', 'ทุกที่', 'ที่'],
])('marks %j in %j as %j', (query, text, match) => {
  const parts = splitByMatches(text, query);
  expect(parts.find(({ isMatch }) => isMatch)?.text).toBe(match);
  expect(parts.map((part) => part.text).join('')).toBe(text);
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

it('finds links under every top-level domain, but none in an address of another scheme', () => {
  expect(getLinksFromText('a.photography, пример.рф, ann@example.org, ftp://files.example.org')).toEqual([
    'https://a.photography',
    'https://пример.рф',
    'mailto:ann@example.org',
  ]);
  expect(getLinksFromText('mapshttps://example.org')).toEqual(['https://example.org']);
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

it('reads a letter with a million accents at once', () => {
  const letter = `a${'\u0301\u0316'.repeat(500_000)}`;
  expect([fold(letter), slugify(letter)]).toEqual(['a', 'a']);
});

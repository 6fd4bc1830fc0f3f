import { expect, it } from 'vitest';
import { isTextLink } from '../links/linkUtils.ts';
import { fieldValidationService } from './fieldValidationService.ts';
import { EMAIL_FIELD, LOGIN_FIELDS } from './validationConstants.ts';
import { validateField, validateFields } from './validationUtil.ts';
import { isPrivateIp, isValidIp } from './validators/ipValidator.ts';
import { findWebAddresses, findWebAndMailAddresses } from './webAddresses.ts';

it.each([
  [{ maxLength: 3 }, 'abc', undefined],
  [{ maxLength: 3, type: 'email' }, 'abcd', 'Must be less than 3 characters'],
  [{ type: 'email' }, 'zoë+x@bücher.example', undefined],
  [{ type: 'email' }, ['a@b.co'], 'Not a valid email'],
  [{ type: 'multiEmail' }, 'a@b.co, x; y', 'x and y are invalid emails'],
  [{ type: 'multiEmail' }, '"Li, Ann" <ann@b.co>, bo@b.co; Cy <cy@b>', 'cy@b is an invalid email'],
  [{ type: 'multiEmail' }, 'Li, J. Ann <a@b.co>; ed.b.co, f.li <f@b.co>, gus', 'ed.b.co and gus are invalid emails'],
  [{ type: 'multiEmail' }, 'ａｎｎ＠ｂ．ｃｏ、bo@b.co، cy@b.co', undefined],
  [{ type: 'password' }, '12345', 'Must be at least 6 characters'],
  [{ type: 'password', disableTypeValidation: true }, '12345', undefined],
  [{ type: 'userText' }, "J.R. St.John-O'Neil", undefined],
  [{ type: 'userText' }, 'Ann <b>', 'Contains invalid characters'],
  [{ type: 'userText' }, 'write to a@b.co', 'Cannot include email addresses'],
  [{ type: 'userText' }, 'visit prizes.com now', 'Cannot include urls'],
  [{ type: 'url' }, '10.0.0.1', 'Not a valid url'],
  [{ type: 'url', allowIPAddress: true }, '10.0.0.1', undefined],
  [{ type: 'number' }, '12abc', undefined],
  [{ type: 'date' }, '9'.repeat(17), 'Not a valid date'],
  [{ type: 'objectId' }, 'a'.repeat(23), 'Not a valid objectId'],
  [{ type: 'select', validValues: ['a', 'b'] }, 'c', 'Not a valid size value [c].  Valid values are [a,b]'],
  [{ type: 'object', keys: [{ name: 'n', required: true }] }, {}, 'Object key validation failed'],
])('judges by %j the value %j', (field, value, message) => {
  expect(fieldValidationService(value, { name: 'size', ...field })?.message).toBe(message);
});

it('shows a missing value only after a failed submit, yet always holds the submit back', () => {
  const validate = validateField(EMAIL_FIELD);
  expect(validate('', {}, { touched: false })).toBeUndefined();
  expect(validate('', {}, { submitFailed: true })?.name).toBe('required');
  expect(validate('', {}, { submitFailed: true, touched: true })).toBeUndefined();
  expect(Object.keys(validateFields(LOGIN_FIELDS)({ password: 'x' }))).toEqual(['email']);
});

it.each([
  ['https://example.org/a?b=c#d', true],
  ['http://localhost:3000', true],
  ['www.bücher.example/é', true],
  ['example.com', true],
  ['Node.js', false],
  ['ann@example.com', false],
  ['javascript:alert(1)//example.com', false],
  ['data:text/html,example.com', false],
  ['https://example.org\nmore', false],
  ['', false],
])('takes %j for a link: %s', (text, expected) => {
  expect(isTextLink(text)).toBe(expected);
});

it.each([
  ['次は：https://example.com/a。次、「https://example.com/b」と', 'https://example.com/a https://example.com/b'],
  ['見てhttps://example.com/a（注）、example.comです', 'https://example.com/a example.com'],
  ['問合せann@example.comです。', 'ann@example.com'],
  ['ดูที่example.comนะ 에서 example.com에서', 'example.com example.com'],
  ['ב-example.com וגם وexample.com/a، ثم', 'example.com example.com/a'],
  ['https://日本語abc.jp/東京?q=駅 例え.jp', 'https://日本語abc.jp/東京?q=駅 例え.jp'],
  [`x@${'я1111111111.'.repeat(9)}1 ann@example.com`, 'ann@example.com'],
])('finds addresses between letters that stand around them without a blank: %s', (text, expected) => {
  expect(findWebAndMailAddresses(text).map(({ 0: address }) => address)).toEqual(expected.split(' '));
});

it('finds addresses in a sentence without its punctuation', () => {
  const sentence =
    'See example.com/a, (https://example.org/b_(c)), https://example.org/d_(e_(f)) or www.example.net. Not Node.js, but https://my_site.example.com/a, ' +
    'allegro.pl:80, startpage.cloud.Then пример.рф/я';
  expect(findWebAddresses(sentence).map(({ 0: address }) => address)).toEqual([
    ...[
      'example.com/a',
      'https://example.org/b_(c)',
      'https://example.org/d_(e_(f))',
      'www.example.net',
      'https://my_site.example.com/a',
    ],
    ...['allegro.pl:80', 'startpage.cloud', 'пример.рф/я'],
  ]);
});

it('tells valid and private IP addresses', () => {
  expect(['0.2.3.255', '256.1.1.1', '01.2.3.4'].filter(isValidIp)).toEqual(['0.2.3.255']);
  expect(['172.15.0.1', '172.16.0.1', '172.32.0.1', '100.0.0.1'].filter(isPrivateIp)).toEqual(['172.16.0.1']);
});

/*
 * Checks how plain elements become store records and back, and how records take changes. Many
 * cases turn on identity: `toBe` shows that an equal value kept its old object, while `toEqual`
 * only compares contents. The first group builds whole records, with or without a held one, and
 * the second changes the content or place of one held record.
 */
import { List } from 'immutable';
import { describe, expect, it } from 'vitest';
import { toElementRecord, toPlainElement, withContentChanges, withLocation } from './elementRecord.ts';
import { buildElement, onCanvas } from './testing/elementBuilder.ts';
import { getContentField } from './utils/elementPropertyUtils.ts';

/**
 * Makes new objects on every call, so when two results are identical, the record code has reused a
 * value.
 */
const text = (words: string) => ({ type: 'doc', content: [{ type: 'text', text: words }] });
const note = () => buildElement({ content: { textContent: text('Hello'), image: { width: 4, colors: ['#fff'] } } });

describe('toElementRecord', () => {
  it.each([{ id: 'a' }, { _id: 'a' }])('gives %j both ids', (element) => {
    expect(toPlainElement(toElementRecord(element))).toEqual({ id: 'a', _id: 'a' });
  });

  it('keeps rich text and the place plain and makes other content persistent', () => {
    const element = note();
    const record = toElementRecord(element);
    expect(record.getIn(['content', 'textContent'])).toBe(element.content?.textContent);
    expect(record.get('location')).toStrictEqual(element.location);
    // The location is equal but copied, because the given one lives on in an action.
    expect(record.get('location')).not.toBe(element.location);
    expect(List.isList(record.getIn(['content', 'image', 'colors']))).toBe(true);
    expect(toPlainElement(record)).toEqual(element);
  });

  it('keeps data that passes for a value of the store', () => {
    // Immutable's `isMap` and `isList` go by these keys alone, so plain data that carries them
    // must still be treated as data.
    const pretence = {
      '@@__IMMUTABLE_ITERABLE__@@': true,
      '@@__IMMUTABLE_MAP__@@': true,
      '@@__IMMUTABLE_LIST__@@': true,
    };
    const element = buildElement({ content: { textContent: pretence, link: pretence } });
    const record = toElementRecord(element);
    expect([toPlainElement(record), getContentField(record, 'link')]).toEqual([element, pretence]);
  });

  it('answers the held record for equal data', () => {
    const held = toElementRecord(note());
    // Undefined fields count as absent, so neither `acl` nor `versionId` makes a difference.
    expect(toElementRecord({ ...note(), acl: undefined, meta: { versionId: undefined } }, held)).toBe(held);
  });

  it('keeps the equal parts of a changed record and drops the fields that are gone', () => {
    const held = toElementRecord(note());
    // The text that remains is equal, so only the size check in `toMap`, 1 field against 2,
    // reveals that `image` is gone.
    const record = toElementRecord(buildElement({ content: { textContent: text('Hello') } }), held);
    expect(record.hasIn(['content', 'image'])).toBe(false);
    expect(record.getIn(['content', 'textContent'])).toBe(held.getIn(['content', 'textContent']));
    expect(record.get('location')).toBe(held.get('location'));
  });
});

describe('changing a record', () => {
  // The cases can share this record, since a change answers a new one.
  const held = toElementRecord(note());

  it('leaves it in place when the changes are equal', () => {
    expect(withContentChanges(held, { ...note().content, title: undefined })).toBe(held);
    expect(withLocation(held, onCanvas('board'))).toBe(held);
  });

  // Each text departs from the held one in a single way. If the comparison missed it, the held
  // text would stay and the change would be lost.
  it.each([
    ['another word', text('Hullo')],
    ['a field more', { ...text('Hello'), attrs: {} }],
    ['a field less', { type: 'doc' }],
    ['an item more', { type: 'doc', content: [...text('Hello').content, { type: 'hardBreak' }] }],
    ['an item less', { type: 'doc', content: [] }],
    ['null for a list', { type: 'doc', content: null }],
  ])('takes a text that differs by %s', (_name, textContent) => {
    expect(toPlainElement(withContentChanges(held, { textContent })).content?.textContent).toEqual(textContent);
  });

  it('replaces each changed field whole and stores null', () => {
    // `image` is not merged, so its width of 4 disappears, while `textContent`, which the changes
    // do not name, stays.
    const record = withContentChanges(held, { image: { colors: [] }, title: null });
    expect(toPlainElement(record).content).toEqual({ textContent: text('Hello'), image: { colors: [] }, title: null });
  });
});

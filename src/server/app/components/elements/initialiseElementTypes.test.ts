import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DEFAULT_COLOR_PALETTES } from '#common/boards/boardDefaultColorPalettes.ts';
import { registerDocument } from '#common/documents/index.ts';
import type { ElementCreationArgs } from '#common/elements/elementConstructor.ts';
import {
  createElementObject,
  getEditingRangeTools,
  getEditingTools,
  registeredElementTypes,
} from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { plainViews } from '#common/elements/testing/plainViews.ts';
import { initialiseElementTypes } from './initialiseElementTypes.ts';

beforeEach(() => {
  initialiseElementTypes();
  vi.useFakeTimers({ now: 1000 });
});
afterEach(() => vi.useRealTimers());

it('builds every type except the placeholders', () => {
  const notBuilt = Object.values(ElementType).filter(
    (elementType) => createElementObject({ elementType })?.elementType !== elementType,
  );
  expect(notBuilt).toEqual(['SKELETON', 'UNKNOWN']);
});

describe('a new element', () => {
  it('holds none of the fields that only steer its creation', () => {
    const creation = { id: 'a', elementType: ElementType.ALIAS_TYPE, acl: { user: 31 }, sync: true, transactionId: 4 };
    expect(createElementObject(creation)).toStrictEqual({
      id: 'a',
      elementType: 'ALIAS',
      meta: { modifiedTime: 1000 },
    });
  });

  it.each([
    [9, 9],
    [0, 1000],
  ])('with timestamp %i is modified at %i', (timestamp, modifiedTime) => {
    const element = createElementObject({ elementType: 'CARD', timestamp, meta: { creator: 'me', modifiedTime: 5 } });
    expect(element?.meta).toEqual({ creator: 'me', modifiedTime });
  });

  it.each<[ElementCreationArgs, object]>([
    [{ elementType: 'COLUMN' }, { title: 'New Column' }],
    [{ elementType: 'COLUMN', content: { title: null } }, { title: null }],
    [
      { elementType: 'COLOR_SWATCH', content: { media: { width: 50 } } },
      { width: 17, media: { width: 50 } },
    ],
    [{ elementType: 'COMMENT_THREAD', id: 'a' }, { threadId: 'a' }],
    [{ elementType: 'CLONE', content: { linkTo: 'a' } }, { linkTo: 'a' }],
  ])('from %j has the content %j', (args, content) => {
    expect(createElementObject(args)?.content).toEqual(content);
  });

  it('keeps its access list and draws a palette when it is a board', () => {
    const board = createElementObject({ elementType: 'BOARD', acl: { user: 31 } });
    expect(board?.acl).toEqual({ user: 31 });
    expect(DEFAULT_COLOR_PALETTES).toContainEqual(board?.content?.defaultColorPalette);
  });

  it('has the default width when it is a table', () => {
    expect(createElementObject({ elementType: 'TABLE' })?.content?.width).toBe(34);
  });
});

it('lays overrides over a definition, and prefers the tools of an editor key even when there are none', () => {
  const bold = { id: 'bold', appModeAvailability: [] };
  registerDocument({ ...plainViews, displayName: 'Paper', tools: { editing: [bold], editing_TITLE: [] } });
  expect(registeredElementTypes.DOCUMENT?.displayName).toBe('Paper');
  expect(getEditingTools('DOCUMENT', 'TITLE')).toEqual([]);
  expect(getEditingTools('DOCUMENT', 'CAPTION')).toEqual([bold]);
  expect(getEditingRangeTools('DOCUMENT', 'CAPTION')).toEqual([]);
});

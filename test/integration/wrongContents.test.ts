// @vitest-environment jsdom
import { act, cleanup } from '@testing-library/react';
import { difference, pick, uniq } from 'es-toolkit';
import { set } from 'es-toolkit/compat';
import { Map as ImMap } from 'immutable';
import { createElement } from 'react';
import { DndProvider } from 'react-dnd';
import { HTML5Backend } from 'react-dnd-html5-backend';
import { expect, it, vi } from 'vitest';
import { Canvas } from '#client/canvas/Canvas.tsx';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { initialiseElementTypes } from '#client/element/initialiseElementTypes.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { fakeIntersectionObserver, fakeResizeObserver } from '#client/testing/fakeObservers.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { fetchedAsyncResource } from '#client/utils/services/http/asyncResource/asyncResourceActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ContentFields, ContentKey, ElementContent, ImQVElement } from '#common/elements/elementModel.ts';
import { registeredElementTypes } from '#common/elements/elementRegistry.ts';
import type { StoredElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { parseContent } from '#server/app/components/elementChanges/elementParsers.ts';
import { SAMPLES } from '../support/undoSteps.ts';
import { WORK_KINDS } from '../support/workKinds.ts';

const WRONG_VALUES = { 'an object': { a: 1 }, 'a list': [{}], 'a text': 'oak', 'a huge number': 1e300, null: null };

const addresses = { thumb: 'a', regular: 'a', large: 'a', huge: 'a', original: 'a' };
const image = { ...addresses, width: 9, height: 9, transparent: true, colors: ['a'], keywords: ['a'], hasError: false };
const icon = { type: 'svg', id: 1, name: 'a', svg: 'a', png: 'a', string: 'a', fetching: false } as const;
const edge = { x: 1, y: 1, elementId: 'note', snapped: true, fixed: true, pin: { x: 1, y: 1 } };

/** Fields that hold others, with all of these. */
const WHOLE_FIELDS = {
  image,
  icon,
  originalImage: { regular: 'a' },
  originalIcon: icon,
  file: { filename: 'a', type: 'a', size: 1, url: 'a', mime: 'a' },
  media: { width: 9, height: 9, html: 'a', url: 'a' },
  background: { color: 'a', showGrid: true },
  start: edge,
  end: edge,
  link: { title: 'a', url: 'a' },
} satisfies { [Key in ContentKey]?: Required<ContentFields[Key]> };

type Case = { id: string; elementType: StoredElementType; right: ElementContent; wrong: ElementContent };

const board = {
  id: 'board',
  elementType: 'BOARD',
  location: undefined,
  acl: { ada: PERMISSION_VALUES.OWNER },
} as const;
const location = onCanvas('board');

/** Draws a board with a note, and with an element for each case. */
const draw = (cases: Case[]) =>
  renderWithStores(
    createElement(DndProvider, { backend: HTML5Backend }, createElement(Canvas, { boardId: 'board' })),
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(board, { id: 'note', location, content: { textContent: toText('Readable') } }),
    currentBoardIdSet({ boardId: 'board' }),
    fetchedAsyncResource('boards', ['board'], {}),
    ...cases.map(({ id, elementType, wrong }) => ({ type: ELEMENT_CREATE, id, elementType, location, content: wrong })),
  );

/** Whether all is drawn: the new elements, and the same after two edits, which set them right and wrong again. */
function isDrawn(cases: Case[]) {
  try {
    const { container, store } = draw(cases);
    for (const kind of ['right', 'wrong'] as const) {
      const updates = cases.map((each) => ({ id: each.id, changes: each[kind] }));
      act(() => void store.dispatch({ type: ELEMENT_UPDATE, updates }));
    }
    const views = container.querySelectorAll('[data-element-id]:not(.ElementContainerErrorRenderer)');
    return views.length === cases.length + 1 && !!container.textContent?.includes('Readable');
  } catch {
    return false;
  } finally {
    cleanup();
  }
}

/** Names the cases with which something on the board is not drawn. */
function listFailing(cases: Case[]): string[] {
  if (isDrawn(cases)) return [];
  if (cases.length === 1) return [cases[0].id];
  const middle = Math.ceil(cases.length / 2);
  return [cases.slice(0, middle), cases.slice(middle)].flatMap(listFailing);
}

/** What people can put into an element of the type. */
function getFullContent(elementType: StoredElementType): ElementContent {
  const store = createBoardStore({ id: 'a', elementType, location, content: SAMPLES[elementType]('note') });
  for (const { types, enter } of Object.values(WORK_KINDS)) {
    const element = store.element('a') as ImQVElement;
    if (types.includes(elementType)) store.dispatch(enter({ id: 'a', element, piece: '2031-01-01', slot: 0 }));
  }
  return getContent(store.element('a')) ?? {};
}

/** The fields that are asked for while such an element is drawn. */
function listReadFields(elementType: StoredElementType, content: ElementContent) {
  const { calls, contexts } = vi.spyOn(ImMap.prototype, 'get').mock;
  const { store } = draw([{ id: 'a', elementType, right: {}, wrong: content }]);
  vi.restoreAllMocks();
  cleanup();
  const stored = getElements(store.getState()).get('a')?.get('content');
  return uniq(calls.flatMap(([key], index) => (contexts[index] === stored ? [key as ContentKey] : [])));
}

const listPaths = (value: unknown): string[][] =>
  Object.entries(value && typeof value === 'object' ? value : {}).flatMap(([key, inner]) => [
    [key],
    ...listPaths(inner).map((path) => [key, ...path]),
  ]);

function isTaken(content: ElementContent) {
  try {
    return !!parseContent(content);
  } catch {
    return false;
  }
}

function listCases(elementType: StoredElementType): Case[] {
  const content = getFullContent(elementType);
  const fields = listReadFields(elementType, content);
  const right: ElementContent = pick({ ...content, ...WHOLE_FIELDS }, fields);
  const paths = [...listPaths(right), ...difference(fields, Object.keys(right)).map((field) => [field])];
  const cases = paths.flatMap((path) =>
    Object.entries(WRONG_VALUES).map(([name, value]) => ({
      id: `${elementType}, ${path.join('.')}: ${name}`,
      elementType,
      right: { [path[0]]: null, ...right },
      wrong: set(structuredClone(right), path, value),
    })),
  );
  return cases.filter(({ wrong }) => isTaken(wrong));
}

it('draws whatever the service takes for a field that a view reads, and what lies beside it', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  fakeResizeObserver.install();
  fakeIntersectionObserver.install();
  Element.prototype.scrollTo = () => {};
  initialiseElementTypes();
  const views = Object.values(registeredElementTypes).map(({ containerComponent }) => containerComponent);
  await Promise.all(views.map((view) => view && 'preload' in view && (view.preload as () => unknown)()));

  const cases = (Object.keys(SAMPLES) as StoredElementType[]).map(listCases);
  expect(cases).not.toContainEqual([]);
  expect(cases.flatMap(listFailing)).toEqual([]);
});

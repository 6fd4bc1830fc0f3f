import { describe, expect, it } from 'vitest';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getParentId, getPosition, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { updateElementAcl } from '../../element/actions/elementLoadActions.ts';
import { getElementContainerState } from '../../element/elementContainerSelector.ts';
import { selectAllElements, selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import type { ClipboardOperation } from './clipboardActions.ts';
import { DATA_TRANSFER_TYPES } from './clipboardConstants.ts';
import { saveSelectionToClipboard } from './clipboardUtils.ts';
import { type PastedData, pasteData } from './pasteActions.ts';

const note = (id: string, location: QVElement['location']) => ({ id, location, content: { textContent: id } });

function setUp(...more: Partial<QVElement>[]) {
  const store = createBoardStore(
    note('a', onCanvas('board', 10, 10, 1)),
    note('b', onCanvas('board', 50, 20, 0)),
    { id: 'inner', elementType: 'BOARD', location: onCanvas('board', 100, 0) },
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 150, 0) },
    note('first', inList('column', 0)),
    note('last', inList('column', 1000)),
    ...more,
  );

  function save(operation: ClipboardOperation, ...ids: string[]) {
    const written = new Map<string, string>();
    store.dispatch(selectOnlyElements({ ids }));
    store.dispatch(saveSelectionToClipboard(operation, { setData: (type, text) => void written.set(type, text) }));
    return { payload: written.get(DATA_TRANSFER_TYPES.ELEMENTS), html: written.get(DATA_TRANSFER_TYPES.HTML) };
  }

  /** Answers what is selected afterwards. */
  async function paste(data: Partial<PastedData>) {
    await store.dispatch(pasteData({ payload: '', html: '', text: '', files: [], ...data }));
    return store.selectedIds().map(store.element);
  }

  const isShown = (elementId: string) => Boolean(getElementContainerState(store.getState(), { elementId }));
  return { ...store, save, paste, isShown, count: () => getElements(store.getState()).size };
}

describe('copied elements', () => {
  it('keep their arrangement and stacking, step on with each paste, and are one undo step', async () => {
    const { save, paste, dispatch, count } = setUp();
    const [copied, before] = [save('copy', 'a', 'b'), count()];

    expect((await paste(copied)).map(getPosition)).toMatchObject([
      { x: 52, y: 22 },
      { x: 12, y: 12 },
    ]);
    expect(getPosition((await paste(copied))[1])).toMatchObject({ x: 14, y: 14 });
    dispatch(undoAction());
    expect(count()).toBe(before + 2);
  });

  it('take the line between them along, joined to the copies', async () => {
    const content = { start: { elementId: 'a' }, end: { elementId: 'b' } };
    const { save, paste, selectedIds } = setUp({
      id: 'line',
      elementType: 'LINE',
      location: onCanvas('board', 0, 0, 2),
      content,
    });
    const [, , line] = await paste(save('copy', 'a', 'b'));
    expect(getContent(line)).toMatchObject({
      start: { elementId: selectedIds()[1] },
      end: { elementId: selectedIds()[0] },
    });
  });

  it('go below the selection in a list', async () => {
    const { save, paste, getState, selectedIds } = setUp();
    await paste(save('copy', 'first'));
    expect(getElementChildIdsSorted()(getState(), { elementId: 'column' })).toEqual([
      'first',
      ...selectedIds(),
      'last',
    ]);
  });

  it('reach other programs as escaped markup', () => {
    const { save } = setUp(
      { ...note('sum', onCanvas('board', 0, 0)), content: { textContent: 'a <b> c' } },
      { id: 'link', elementType: 'LINK', location: onCanvas('board', 0, 9), content: { url: 'https://a.test/"><i>' } },
    );
    const { html } = save('copy', 'sum', 'link');
    expect(html).toContain('a &lt;b&gt; c');
    expect(html).not.toContain('<i>');
  });

  it('reach other programs with what stands in them', () => {
    expect(setUp().save('copy', 'column').html).toMatch(/>first<.*>last</);
  });
});

describe('cut elements', () => {
  it('are out of sight and reach until they are moved by a paste; the next paste copies', async () => {
    const { save, paste, dispatch, element, isShown, selectedIds } = setUp();
    const cut = save('cut', 'a');
    dispatch(selectAllElements());
    expect([isShown('a'), selectedIds().includes('a')]).toEqual([false, false]);

    dispatch(currentBoardIdSet({ boardId: 'inner' }));
    await paste(cut);
    expect([isShown('a'), getParentId(element('a')), getPosition(element('a'))?.x]).toEqual([true, 'inner', 10]);
    await paste(cut);
    expect(selectedIds()).not.toContain('a');
  });

  it('come back on undo, and with the next copy', () => {
    const { save, dispatch, isShown } = setUp();
    save('cut', 'a');
    dispatch(undoAction());
    expect(isShown('a')).toBe(true);
    save('cut', 'a');
    save('copy', 'b');
    expect(isShown('a')).toBe(true);
  });

  it('cannot be pasted into themselves', async () => {
    const { save, paste, dispatch, getState } = setUp();
    const cut = save('cut', 'inner');
    dispatch(currentBoardIdSet({ boardId: 'inner' }));
    const before = getElements(getState());
    await paste(cut);
    expect(getElements(getState())).toBe(before);
  });
});

describe('what comes from outside', () => {
  it('is copied under new ids, without rights or authors, even when it claims to be a cut', async () => {
    const { paste, element, count } = setUp();
    const before = count();
    const forged = {
      ...note('a', onCanvas('x', 70, 70)),
      elementType: 'CARD',
      acl: { eve: 31 },
      meta: { creator: 'eve' },
    };
    const elements = [forged, { id: 'odd', elementType: 'constructor' }, null];
    const [copy] = await paste({ payload: JSON.stringify({ saveId: 'other', operation: 'cut', elements }) });

    expect([count(), getPosition(element('a'))?.x, getTextContent(copy)]).toEqual([before + 1, 10, 'a']);
    expect(JSON.stringify(copy)).not.toContain('eve');
  });

  it('becomes a note that keeps its formats and nothing that could run', async () => {
    const html =
      '<p><b>Sow</b> <a href="javascript:alert(1)">now</a><img src=x onerror=alert(1)></p><script>alert(1)</script>';
    const textContent = getTextContent((await setUp().paste({ html, text: 'Sow now' }))[0]);
    expect(getEditorJsonText(textContent)).toBe('Sow now');
    expect(JSON.stringify(textContent)).toContain('"bold"');
    expect(JSON.stringify(textContent)).not.toContain('alert');
  });

  it.each([
    ['broken elements', { payload: '{"elements":' }, 31],
    ['blank text', { text: ' \n ' }, 31],
    ['a reader', { text: 'Sow' }, 1],
  ])('makes nothing for %s', async (_name, data, permission) => {
    const { paste, dispatch, count } = setUp();
    dispatch(updateElementAcl({ id: 'board', acl: { ada: permission } }));
    const before = count();
    await paste(data);
    expect(count()).toBe(before);
  });
});

import { once, range } from 'es-toolkit';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { isBatchAction } from '#common/actions/batchActions.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import {
  getContent,
  getElementId,
  getElementType,
  getParentId,
  getPosition,
  getTextContent,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { DataTransferType } from '#common/media/mimeTypeConstants.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableTexts } from '#common/table/tableCellFormattingUtils.ts';
import { toRange } from '#common/table/tableCellSelectionUtils.ts';
import {
  type ElementBox,
  forgetElementSizes,
  getElementBox,
  rememberElementSize,
} from '../../canvas/layout/elementBoxes.ts';
import { CANVAS_VIEWPORT_ID } from '../../canvas/utils/canvasConstants.ts';
import { type ActiveBlockEditor, setActiveBlockEditor } from '../../components/editor/store/activeBlockEditor.ts';
import { getActiveErrorNoticeId } from '../../components/error/errorNoticeSelector.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { addFiles } from '../../element/attachments/addFiles.ts';
import { getElementContainerState } from '../../element/elementContainerSelector.ts';
import {
  handleRangeSelectElement,
  handleSingleSelectElement,
} from '../../element/selection/elementSelectionActions.ts';
import { selectAllElements, selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { selectCells, setCellSelections } from '../../element/table/tableActions.ts';
import { copyCells } from '../../element/table/tableClipboard.ts';
import { getShownCells } from '../../element/table/tableSelector.ts';
import { stepListSelection } from '../../list/listShortcutActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { updateElementAcl } from '../../testing/elementActions.ts';
import { switchToMobileMode } from '../../utils/grid/gridActions.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { cachedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { whenStepsHaveCome } from '../../utils/undoRedo/comingSteps.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { selectCanRedo, selectCanUndo } from '../../utils/undoRedo/undoRedoSelector.ts';
import type { ClipboardOperation } from './clipboardActions.ts';
import { saveSelectionToClipboard } from './clipboardUtils.ts';
import { parsePastedHtml } from './parsePastedHtml.ts';
import { type PastedData, pasteData } from './pasteActions.ts';
import { pasteFromMenu } from './pasteFromMenu.ts';

vi.mock('../../element/attachments/addFiles.ts', () => ({ addFiles: vi.fn(() => async () => {}) }));
vi.mock('../../utils/services/http/http.ts', () => ({ http: async () => ({ data: {}, headers: {} }) }));

const TICKED_BOX = { value: 'true', type: { name: 'CHECKBOX' } } as const;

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
    return {
      payload: written.get(DataTransferType.ELEMENTS),
      html: written.get(DataTransferType.HTML),
      text: written.get(DataTransferType.PLAIN_TEXT),
    };
  }

  /** Answers what is selected afterwards. */
  async function paste(data: Partial<PastedData>) {
    await store.dispatch(pasteData({ payload: '', html: '', text: '', files: [], ...data }));
    return store.selectedIds().map(store.element);
  }

  const isShown = (elementId: string) => Boolean(getElementContainerState(store.getState(), { elementId }));
  return { ...store, save, paste, isShown, count: () => getElements(store.getState()).size };
}

it.each([
  ['a text is still being read', () => ({ text: 'Oak' })],
  ['the store lacks what was cut', () => setUp(note('new', onCanvas('board', 0, 90))).save('cut', 'new')],
])('lets an undo that comes while %s take back the paste, not the step before it', async (_name, getData) => {
  const { paste, dispatch, count, element, getState } = setUp();
  const before = count();
  // Of a board that is marked so, the store looks for what it lacks.
  dispatch(cachedAsyncResource('boards', ['board']));
  dispatch(updateElement({ id: 'a', changes: { color: 'red' } }));
  void paste(getData());
  dispatch(undoAction());
  await vi.waitUntil(() => selectCanRedo(getState()));
  expect([count(), getContent(element('a'))?.color]).toEqual([before, 'red']);
});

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

  it('are sent in portions, a synced copy in none before its original', async () => {
    const notes = range(200).map((y) => note(`${y}`, onCanvas('board', 0, y, 1)));
    const { save, paste, dispatched } = setUp(
      { id: 'clone', elementType: 'CLONE', location: onCanvas('board', 0, 0, 0), content: { linkTo: 'original' } },
      ...notes,
      note('original', onCanvas('board', 0, 200, 2)),
    );
    await paste(save('copy', 'clone', ...notes.map(({ id }) => id), 'original'));
    const getCreated = () =>
      dispatched.filter(isBatchAction).flatMap(({ payload }) => payload.filter(({ type }) => type === ELEMENT_CREATE));
    await vi.waitFor(() => expect(getCreated()).toHaveLength(202));
    expect(getCreated().at(-1)).toMatchObject({ elementType: 'CLONE' });
  });

  it('keep their order in a list, also with a synced copy above the others', async () => {
    const { save, paste, dispatch, getState } = setUp({
      id: 'clone',
      elementType: 'CLONE',
      location: inList('column', -1000),
      content: { linkTo: 'a' },
    });
    const copied = save('copy', 'clone', 'first', 'last');
    dispatch(selectOnlyElements({ ids: ['last'] }));
    const copies = await paste(copied);
    const ids = getElementChildIdsSorted()(getState(), { elementId: 'column' });
    expect(ids.slice(3)).toEqual(copies.map(getElementId));
  });

  it('keep their place on another board, be it on a plan, only as long as they cover nothing else there', async () => {
    const plan = { elementType: ElementType.IMAGE_TYPE, content: { width: 90, image: { width: 900, height: 900 } } };
    const { save, paste, dispatch } = setUp(
      { id: 'plan', location: onCanvas('inner', 0, 0), ...plan },
      { id: 'drawn over them', location: onCanvas('inner', 0, 8), elementType: 'ANNOTATION', content: { width: 99 } },
      note('beside both', onCanvas('inner', 10, 20)),
    );
    const copied = save('copy', 'a', 'b');
    dispatch(currentBoardIdSet({ boardId: 'inner' }));
    const first = await paste(copied);
    expect(getPosition(first[1])).toMatchObject({ x: 10, y: 10 });

    const boxes = [...first, ...(await paste(copied))].flatMap((element) => (element ? getElementBox(element) : []));
    expect(boxes).toHaveLength(4);
    expect(boxes.filter((box) => boxes.some((other) => other !== box && isOverlapping(box, other)))).toEqual([]);
  });

  it('come to lie next to their originals from another tab, too', async () => {
    const [copy] = await setUp().paste(setUp().save('copy', 'a'));
    expect(getPosition(copy)).toMatchObject({ x: 12, y: 12 });
  });

  it('are pasted however long they are, and refused aloud where another window would have to read them', async () => {
    const { save, paste } = setUp({
      ...note('long', onCanvas('board', 0, 90)),
      content: { title: 'x'.repeat(8e6) },
    });
    const copied = save('copy', 'long');
    expect((await paste(copied)).map(getPosition)).toMatchObject([{ x: 2, y: 92 }]);
    save('copy', 'a');
    await expect(paste(copied)).rejects.toThrow('too long');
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

  it('go into a list from the top, without the line between them', async () => {
    const content = { start: { elementId: 'a' }, end: { elementId: 'b' } };
    const line = { id: 'line', elementType: 'LINE', location: onCanvas('board', 0, 0, 2), content } as const;
    const { save, paste, dispatch, getState } = setUp(line);
    const data = save('cut', 'a', 'b');
    dispatch(selectOnlyElements({ ids: ['column'] }));
    await paste(data);
    expect(getElementChildIdsSorted()(getState(), { elementId: 'column' })).toEqual(['first', 'last', 'a', 'b']);
    expect(data.text).toBe('a\n\nb');
  });

  it.each([
    ['a', 'column'],
    ['inner', 'column'],
    ['column', 'board'],
  ])('%s goes into the selected %s', async (id, expected) => {
    const { save, paste, dispatch, selectedIds, element } = setUp();
    const data = save('copy', id);
    dispatch(selectOnlyElements({ ids: ['column'] }));
    await paste(data);
    expect(getParentId(element(selectedIds()[0]))).toBe(expected);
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

  it('reach other programs with what stands in them, as markup and as text', () => {
    const { html, text } = setUp().save('copy', 'column', 'a');
    expect(html).toMatch(/>first<.*>last</);
    expect(text).toBe('first\nlast\n\na');
  });

  it('put nothing into the texts of other programs where they have no words', () => {
    const { save } = setUp({ id: 'drawing', elementType: 'SKETCH', location: onCanvas('board', 0, 0) });
    const { html = '' } = save('copy', 'drawing');
    expect(new DOMParser().parseFromString(html, 'text/html').body.innerHTML).toBe('');
  });

  const CAPTION = { showCaption: true, caption: 'Seen from the gate' };
  const CELLS = [[{ value: 'Fig' }, { value: '=1+2' }, TICKED_BOX]];

  it.each<[string, ElementType, QVElement['content'], string, string]>([
    [
      'a table',
      'TABLE',
      { ...CAPTION, title: 'Plan', showTitle: true, tableContent: { data: CELLS, colWidthsGU: [9, 9, 9] } },
      'Plan\nFig\t3\t☑\nSeen from the gate',
      '<td>Fig</td><td>3</td><td>☑</td>',
    ],
    ['a to-do list', 'TASK_LIST', { title: 'Spring', showTitle: true }, 'Spring\n☑ Sow\n☐ Dig (Ada)\n☐ Rest', '☑ Sow'],
    ['a picture', 'IMAGE', { ...CAPTION, image: { original: 'https://a.test/b.png' } }, CAPTION.caption, '<img src="'],
    ['a document', 'DOCUMENT', { title: 'Guide', textContent: 'Dig first' }, 'Guide\nDig first', 'Guide</strong>'],
    ['a clone', 'CLONE', { linkTo: 'a' }, 'a', '<p>a</p>'],
  ])('reach other programs as one sees them: %s', (_name, elementType, content, text, markup) => {
    const inside = (id: string, parentId: string, score: number, more: QVElement['content'] = {}) => ({
      id,
      elementType: ElementType.TASK_TYPE,
      location: inList(parentId, score),
      content: { textContent: id, ...more },
    });
    const { save, getState } = setUp(
      { id: 'seen', elementType, location: onCanvas('board', 0, 60), content },
      inside('Sow', 'seen', 0, { isComplete: true }),
      inside('Dig', 'seen', 1, { showAssignments: true, assignments: [{ assigneeName: 'Ada' }] }),
      inside('Rest', 'Dig', 0),
    );
    if (elementType === 'TABLE') getShownCells(getState(), 'seen');

    const copied = save('copy', 'seen');
    expect(copied.text).toBe(text);
    expect(copied.html).toContain(markup);
  });

  it('are a checklist again in a note', () => {
    const { html = '' } = setUp(
      { id: 'list', elementType: 'TASK_LIST', location: onCanvas('board', 0, 60) },
      {
        id: 'Sow',
        elementType: 'TASK',
        location: inList('list', 0),
        content: { textContent: 'Sow', isComplete: true },
      },
    ).save('copy', 'list');
    const [list] = parsePastedHtml(html)?.content ?? [];
    expect(list).toMatchObject({ type: 'taskList', content: [{ attrs: { checked: true } }] });
    expect(getEditorJsonText({ type: 'doc', content: [list] })).toBe('Sow');
  });
});

describe('cut elements', () => {
  it('stay out of a range, and the arrow keys pass them by', () => {
    const { save, dispatch, selectedIds } = setUp(note('middle', inList('column', 500)));
    save('cut', 'middle');
    dispatch(handleSingleSelectElement('first'));
    dispatch(handleRangeSelectElement('last'));
    expect(selectedIds()).toEqual(['first', 'last']);

    dispatch(handleSingleSelectElement('first'));
    dispatch(stepListSelection({ key: 'ArrowDown', shiftKey: false }));
    expect(selectedIds()).toEqual(['last']);
  });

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

  it('come back on undo after what was done since, even if an editor has yet to save it', () => {
    const { save, dispatch, element, isShown } = setUp();
    save('cut', 'a');
    const saveOnce = once(() => void dispatch(updateElement({ id: 'b', changes: { color: 'red' } })));
    setActiveBlockEditor({ save: saveOnce } as ActiveBlockEditor);
    onTestFinished(() => setActiveBlockEditor(undefined));
    dispatch(undoAction());
    expect([getContent(element('b'))?.color, isShown('a')]).toEqual([null, false]);
    dispatch(undoAction());
    expect(isShown('a')).toBe(true);
  });

  it('come back on undo, with the next copy, and when something else is pasted', async () => {
    const { save, paste, dispatch, getState, isShown } = setUp();
    save('cut', 'a');
    expect(selectCanUndo(getState())).toBe(true);
    dispatch(undoAction());
    expect(isShown('a')).toBe(true);
    save('cut', 'a');
    save('copy', 'b');
    expect(isShown('a')).toBe(true);
    save('cut', 'a');
    await paste({ text: 'Sow' });
    expect(isShown('a')).toBe(true);
  });

  it('are moved by a paste in another tab, too, unless they have come back', async () => {
    const [first, second, third] = [setUp(), setUp(), setUp()];
    await second.paste(first.save('cut', 'a'));
    expect(second.selectedIds()).toContain('a');

    const cut = first.save('cut', 'b');
    first.dispatch(undoAction());
    await third.paste(cut);
    expect(third.selectedIds()).not.toContain('b');
  });

  it('land on no board that the user has opened before they were found', async () => {
    const { paste, dispatch, count } = setUp();
    const [cut, before] = [setUp(note('new', onCanvas('board', 0, 90))).save('cut', 'new'), count()];
    dispatch(cachedAsyncResource('boards', ['board']));
    void paste(cut);
    dispatch(currentBoardIdSet({ boardId: 'inner' }));
    await whenStepsHaveCome();
    expect(count()).toBe(before);
  });

  it('stay, and are copied, when the user can no longer edit their board', async () => {
    const acl = { ada: PERMISSION_VALUES.OWNER };
    const { save, paste, dispatch, element, isShown } = setUp({
      id: 'own',
      elementType: 'BOARD',
      location: undefined,
      acl,
    });
    const cut = save('cut', 'a');
    dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_ONLY } }));
    dispatch(currentBoardIdSet({ boardId: 'own' }));
    const pasted = await paste(cut);
    expect(pasted.map((copy) => [getParentId(copy), getTextContent(copy)])).toEqual([['own', 'a']]);
    expect([isShown('a'), getParentId(element('a'))]).toEqual([true, 'board']);
  });

  it('are pasted by somebody who may only comment if they are drawings', async () => {
    const { save, paste, dispatch, isShown } = setUp({
      id: 'ring',
      elementType: 'ANNOTATION',
      location: onCanvas('board'),
    });
    dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }));
    expect((await paste(save('copy', 'a', 'ring'))).map(getElementType)).toEqual(['ANNOTATION']);
    await paste(save('cut', 'ring'));
    expect(isShown('ring')).toBe(true);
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
      ...note('a', onCanvas('inner', 70, 70)),
      elementType: 'CARD',
      acl: { eve: 31 },
      meta: { creator: 'eve' },
    };
    const elements = [forged, { id: 'odd', elementType: 'constructor' }, null];
    const [copy] = await paste({ payload: JSON.stringify({ saveId: 'other', operation: 'cut', elements }) });

    expect([count(), getPosition(element('a'))?.x]).toEqual([before + 1, 10]);
    expect([getParentId(copy), getTextContent(copy)]).toEqual(['board', 'a']);
    expect(JSON.stringify(copy)).not.toContain('eve');
  });

  it('becomes a note that keeps its formats and nothing that could run', async () => {
    const html =
      '<p><b>Sow</b> <a href="javascript:alert(1)">now</a><img src=x onerror=alert(1)></p><script>alert(1)</script>';
    const textContent = getTextContent((await setUp().paste({ html, text: 'Sow now' }))[0]);
    expect(getEditorJsonText(textContent)).toBe('Sow now');
    expect(JSON.stringify(textContent)).toContain('"bold"');
    expect(JSON.stringify(textContent)).not.toContain('alert');

    const words = getTextContent((await setUp().paste({ html: ' Sow now', text: ' Sow now' }))[0]);
    expect(getEditorJsonText(words), 'without the blank before copied words').toBe('Sow now');

    const markdown = getTextContent((await setUp().paste({ text: '- Sow\n- Dig' }))[0]);
    expect(getEditorJsonText(markdown)).toBe('Sow\nDig');
  });

  it('becomes a picture when it is an address that holds one', async () => {
    await setUp().paste({ text: 'data:image/png;base64,iVBORw==' });
    expect(vi.mocked(addFiles).mock.lastCall?.[0].files.map(({ name }) => name)).toEqual(['image.png']);
  });

  it('becomes a table when it comes from a spreadsheet', async () => {
    const html = '<style>td {}</style><table><tr><td>Rose</td><td>3</td></tr><tr><td>Fern</td><td>5</td></tr></table>';
    const [table] = await setUp().paste({ html, text: 'Rose\t3\nFern\t5\n' });
    expect(getTableTexts(readTable(table).data, 'en')).toEqual([
      ['Rose', '3'],
      ['Fern', '5'],
    ]);

    const [broad] = await setUp().paste({ html, text: 'Rose\t$1,234,567.89\t3' });
    const widths = readTable(broad).colWidthsGU;
    expect(widths[1], 'a long amount has room on its line').toBeGreaterThan(widths[0]);

    const [mixed] = await setUp().paste({ html: `<p>Plants</p>${html}`, text: 'Plants\nRose\t3' });
    expect(getElementType(mixed)).toBe('CARD');
  });

  it('goes into the cell that was clicked, as typed letters do', async () => {
    const { dispatch, element, paste } = setUp({
      id: 'table',
      elementType: 'TABLE',
      location: onCanvas('board', 0, 90),
    });
    dispatch(selectOnlyElements({ ids: ['table'] }));
    dispatch(setCellSelections('table', [toRange({ row: 0, col: 0 })]));
    await paste({ text: 'Oak' });
    expect(getTableTexts(readTable(element('table')).data, 'en')).toEqual([['Oak']]);
  });

  it('becomes a note, with a word about it, when it has more rows than a table', async () => {
    const { paste, getState } = setUp();
    const cells = (count: number) => ({
      html: `<table>${'<tr><td>Rose</td><td>3</td></tr>'.repeat(count)}</table>`,
      text: 'Rose\t3\n'.repeat(count),
    });
    const getOutcome = ([element]: Awaited<ReturnType<typeof paste>>) => [
      getElementType(element),
      getActiveErrorNoticeId(getState()),
    ];
    expect(getOutcome(await paste(cells(500)))).toEqual(['TABLE', undefined]);
    expect(getOutcome(await paste(cells(501)))).toEqual(['CARD', ELEMENT_ERROR.TABLE_TOO_LARGE]);
  });

  it('keeps a cell of several lines in one when it comes from a web page', async () => {
    const html = `<table><tr><td>Zoë<br>Marchetti</td><td>+44 20</td></tr>
      <tr><td>Bo<div>Lund <b>jr</b></div><a>Oslo</a><small style="display: block;">Norway</small></td><td><p>3</p></td></tr></table>`;
    const text = 'Zoë\nMarchetti\t+44 20\nBo\nLund jr\nOslo\nNorway\n\n3\n\n';
    const [table] = await setUp().paste({ html, text });
    expect(getTableTexts(readTable(table).data, 'en')).toEqual([
      ['Zoë\nMarchetti', '+44 20'],
      ['Bo\nLund jr\nOslo\nNorway', '3'],
    ]);
  });

  it('becomes a table with the types and looks of the cells that were copied here', async () => {
    const data = [[{ value: 'Fig', background: '#fbe5d6' }, TICKED_BOX]];
    const content = { tableContent: { data, colWidthsGU: [9, 9] } };
    const { dispatch, paste } = setUp({
      id: 'plan',
      elementType: 'TABLE',
      location: onCanvas('board', 0, 60),
      content,
    });
    dispatch(selectOnlyElements({ ids: ['plan'] }));
    dispatch(selectCells('plan', [[0, 0, 0, 1]]));
    const [table] = await paste(dispatch(copyCells('plan')));
    expect(getElementId(table), 'the copied cells are still the selected ones').not.toBe('plan');
    expect(readTable(table).data).toEqual(data);
  });

  function showViewport(clientWidth: number, clientHeight: number) {
    const viewport = Object.assign(document.createElement('div'), { id: CANVAS_VIEWPORT_ID });
    Object.defineProperties(viewport, { clientWidth: { value: clientWidth }, clientHeight: { value: clientHeight } });
    document.body.append(viewport);
    return viewport;
  }

  it('lies wholly on the screen of a phone, wherever on it the finger has pointed', async () => {
    const viewport = showViewport(390, 700);
    const { dispatch, getState, element, selectedIds } = setUp();
    dispatch(switchToMobileMode());
    vi.stubGlobal('navigator', {
      ...navigator,
      clipboard: { read: async () => [{ types: ['text/plain'], getType: async () => new Blob(['Sow']) }] },
    });
    await dispatch(pasteFromMenu(onCanvas('board', 20, 30)));
    const pasted = element(selectedIds()[0]);
    expect(pasted && getElementBox(pasted).right * getGridSize(getState())).toBeLessThanOrEqual(390);
    expect(getPosition(pasted)?.y).toBe(30);
    localStorage.clear();
    vi.unstubAllGlobals();
    viewport.remove();
  });

  it('covers nothing that is in the middle of the view', async () => {
    const viewport = showViewport(1400, 900);
    const { paste } = setUp();
    const boxes: ElementBox[] = [];
    async function pasteAll(texts: string[]) {
      for (const text of texts)
        boxes.push(...(await paste({ text })).flatMap((element) => (element ? getElementBox(element) : [])));
    }
    await pasteAll(['https://a.test', 'https://b.test', ...'abcdefghij']);
    expect(boxes[1].top).toBeGreaterThan(boxes[0].bottom);
    expect(boxes[2].top).toBeGreaterThan(boxes[1].bottom);
    expect(new Set(boxes.map(({ left }) => left)).size).toBe(2);
    // For the last ones no place is left in the view.
    await pasteAll([...'klmnopqr']);
    expect(boxes.filter((box) => boxes.some((other) => other !== box && isOverlapping(box, other)))).toEqual([]);
    viewport.remove();
  });

  it.each([
    ['beside a drawing', 60, false],
    ['in view on a drawing that goes across the board', 300, true],
  ])('lies %s', async (_name, size, isOnIt) => {
    const viewport = showViewport(1400, 900);
    const { paste, element, getState } = setUp({
      id: 'ring',
      elementType: 'ANNOTATION',
      location: onCanvas('board', 0, 0),
    });
    const ring = element('ring');
    if (ring) rememberElementSize(ring, { width: size, height: size });
    const [box, drawn] = [...(await paste({ text: 'Sow' })), ring].map((each) => each && getElementBox(each));
    expect(isOverlapping(box, drawn)).toBe(isOnIt);
    expect(Number(box?.bottom) * getGridSize(getState())).toBeLessThanOrEqual(900);
    forgetElementSizes();
    viewport.remove();
  });

  it('is pasted from a menu where the user has pointed, unless elements were copied later', async () => {
    let copiedText = 'Sow';
    const read = async () => [{ types: ['text/plain'], getType: async () => new Blob([copiedText]) }];
    vi.stubGlobal('navigator', { ...navigator, clipboard: { read } });
    const { dispatch, element, selectedIds, save } = setUp({
      id: 'table',
      elementType: 'TABLE',
      location: onCanvas('board', 0, 90),
    });
    await dispatch(pasteFromMenu(onCanvas('board', 70, 7)));
    const getPasted = () => element(selectedIds()[0]);
    expect([getEditorJsonText(getTextContent(getPasted())), getPosition(getPasted())?.x]).toEqual(['Sow', 70]);

    copiedText = `${save('copy', 'a').text}\r\n`;
    await dispatch(pasteFromMenu());
    expect(getTextContent(getPasted())).toBe('a');

    copiedText = 'Water';
    dispatch(selectOnlyElements({ ids: ['table'] }));
    dispatch(setCellSelections('table', [toRange({ row: 0, col: 0 })]));
    await dispatch(pasteFromMenu());
    expect(getEditorJsonText(getTextContent(getPasted()))).toBe('Water');
    vi.unstubAllGlobals();
  });

  it.each([
    ['prompt', 0],
    ['denied', 1],
  ])('is not taken for copied elements when the browser may not read it: %s', async (state, pastedCount) => {
    const read = () => Promise.reject(new DOMException('Refused', 'NotAllowedError'));
    const permissions = { query: async () => ({ state }) };
    vi.stubGlobal('navigator', { ...navigator, permissions, clipboard: { read } });
    const { dispatch, count, save } = setUp();
    save('copy', 'a');
    const before = count();
    await dispatch(pasteFromMenu());
    expect(count() - before).toBe(pastedCount);
    vi.unstubAllGlobals();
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

import { expect, it, vi } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { getContentDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { forceElementLoadMiddleware } from '../../store/forceElementLoadMiddleware.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { fetchElements } from '../elementService.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { convertDocumentsToNotes, convertElementsToDocument, saveDocumentText } from './documentActions.ts';

vi.mock('../elementService.ts', async (original) => ({
  ...(await original<object>()),
  fetchElements: vi.fn(() => async () => {}),
}));
vi.mock('../../user/currentUserSelector.ts', async (original) => ({
  ...(await original<object>()),
  getIsFeatureEnabledForCurrentUser: (id: string) => () => id === 'documentDiffSyncing',
}));

function setUp(elementType: ElementType, content: ElementContent) {
  const { dispatch, getState } = createBoardStore({ id: 'text', elementType, content, location: onCanvas('board') });
  const get = () => getElements(getState()).get('text');
  return { dispatch, getState, getType: () => getElementType(get()), content: () => getContent(get()) };
}

it.each([
  ['  Oak \nAsh', 'Oak'],
  ['x'.repeat(60), 'x'.repeat(60)],
  ['x'.repeat(61), `${'x'.repeat(59)}…`],
  [`${'x'.repeat(58)}🌳🌳`, `${'x'.repeat(58)}…`],
  ['', 'New Document'],
])('makes the note %j a document titled %j, in one undo step', (text, title) => {
  const { dispatch, getType, content } = setUp('CARD', { textContent: toText(text) });
  dispatch(convertElementsToDocument(['text']));
  expect([getType(), content()]).toEqual(['DOCUMENT', { title, displayMode: 'ICON_VIEW', textContent: toText(text) }]);
  dispatch(undoAction());
  expect([getType(), content()?.displayMode, content()?.title]).toEqual(['CARD', null, null]);
});

it('keeps a title that somebody was entering while the document became a note', () => {
  const { dispatch, content } = setUp('CARD', { title: 'Trees', textContent: toText('Oak') });
  dispatch(convertElementsToDocument(['text']));
  expect(content()?.title).toBe('Trees');
});

it('has the title of the first of several notes typed over', () => {
  const notes = ['a', 'b'].map((id) => ({ id, content: { textContent: toText(id) }, location: onCanvas('board') }));
  const { dispatch, getState } = createBoardStore(...notes);
  dispatch(convertElementsToDocument(['a', 'b']));
  expect(getCurrentlyEditingId(getState())).toBe('a');
});

it.each([
  ['Trees', ['Trees', 'Oak']],
  ['Oak', ['Oak']],
  ['New Document', ['Oak']],
])('loses nothing of the title %j when a document becomes a note', (title, lines) => {
  const { dispatch, getType, content } = setUp('DOCUMENT', { title, textContent: toText('Oak') });
  dispatch(convertDocumentsToNotes(['text']));
  expect([getType(), getEditorJsonContentLines(content()?.textContent)]).toEqual(['CARD', lines]);
});

it('undoes and redoes a text that was saved as a difference', () => {
  const { dispatch, content } = setUp('DOCUMENT', { textContent: toText('Oak') });
  dispatch(saveDocumentText('text', toText('Ash')));
  expect(content()?.textContent).toEqual(toText('Ash'));
  dispatch(undoAction());
  expect(content()?.textContent).toEqual(toText('Oak'));
  dispatch(redoAction());
  expect(content()?.textContent).toEqual(toText('Ash'));
});

it("takes somebody's difference that fits, and fetches the text when one does not", () => {
  const { dispatch, getState, content } = setUp('DOCUMENT', { textContent: toText('Oak') });
  const dispatchRemote = forceElementLoadMiddleware({ dispatch, getState })(dispatch);
  function receive(from: string, to: string, versionId: string) {
    const changes = { textContent: getContentDiff(toText(from), toText(to)) };
    const action = { type: 'ELEMENT_DIFF_UPDATE', id: 'text', changes, meta: { versionId }, remote: true };
    dispatchRemote(action);
  }

  receive('Oak', 'Ash', 'a-2');
  expect(fetchElements).not.toHaveBeenCalled();
  receive('Elm', 'Fir', 'a-4');
  expect(content()?.textContent).toEqual(toText('Ash'));
  expect(fetchElements).toHaveBeenCalledWith({ elementIds: ['text'], force: true });
});

import { expect, it, vi } from 'vitest';
import { getImage, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { fetchLinkPreview, setLinkElementUrl } from './linkActions.ts';
import { hasCurrentPreview } from './linkPreview.ts';

vi.mock('../../utils/services/mediaService.ts', () => ({
  mediaService: {
    link: { fetchLink: async ({ url }: { url: string }) => ({ data: { link: { url }, image: { regular: url } } }) },
  },
}));

const [OLD, NEW] = ['https://old.test', 'https://new.test'];

it.each([
  ["the page's picture", { regular: OLD }, NEW],
  ['a picture that somebody has put there', { regular: 'own', original: 'own' }, 'own'],
])('follows an edit of the address and its undo, with %s', async (_name, image, pictureAfterEdit) => {
  const content = { url: OLD, link: { url: OLD }, image };
  const { dispatch, element } = createBoardStore({ id: 'link', elementType: 'LINK', content });

  dispatch(setLinkElementUrl('link', NEW));
  await dispatch(fetchLinkPreview('link', NEW));
  expect(getImage(element('link'))?.regular).toBe(pictureAfterEdit);

  dispatch(undoAction());
  expect([getUrl(element('link')), hasCurrentPreview(element('link'))]).toEqual([OLD, false]);
  await dispatch(fetchLinkPreview('link', OLD));
  expect(getImage(element('link'))).toEqual(image);
});

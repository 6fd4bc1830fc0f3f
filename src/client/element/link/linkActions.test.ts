import { range } from 'es-toolkit';
import { expect, it, vi } from 'vitest';
import { getContentField, getImage, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { boardSummariesLoad } from '../board/summary/boardSummariesActions.ts';
import { fetchLinkPreview, setLinkElementUrl } from './linkActions.ts';
import { hasCurrentPreview } from './linkPreview.ts';

const fetchLink = vi.hoisted(() =>
  vi.fn(async ({ url }: { url: string }) => ({ data: { link: { url }, image: { regular: url } } })),
);
vi.mock('../../utils/services/mediaService.ts', () => ({ mediaService: { link: { fetchLink } } }));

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

it('gives each of many links its preview, though the service fetches only some of them at once', async () => {
  vi.useFakeTimers();
  const ids = range(30).map((at) => `link${at}`);
  const { dispatch, element } = createBoardStore(
    ...ids.map((id) => ({ id, elementType: 'LINK' as const, content: { url: NEW } })),
  );
  let room = 12;
  const refresh = setInterval(() => {
    room = 12;
  }, 60_000);
  const answer = fetchLink.getMockImplementation();
  fetchLink.mockImplementation(async (query) => {
    if (room-- <= 0) throw Object.assign(new Error('Too many'), { response: { status: 429 } });
    return answer?.(query) as never;
  });

  for (const id of ids) void dispatch(fetchLinkPreview(id, NEW));
  const count = () => ids.filter((id) => hasCurrentPreview(element(id))).length;
  await vi.advanceTimersByTimeAsync(1000);
  expect(count()).toBe(12);
  await vi.advanceTimersByTimeAsync(150_000);
  expect(count()).toBe(30);
  clearInterval(refresh);
  vi.useRealTimers();
});

it.each([
  [true, 'Secret'],
  [false, undefined],
])("tells a board's title only if the link to it is one's own (%s)", async (isOwn, title) => {
  vi.stubGlobal('__clientconf', { urlBase: 'https://own.test' });
  const url = 'https://own.test/secret';
  const { dispatch, element } = createBoardStore({ id: 'link', elementType: 'LINK', content: { url } });
  dispatch(boardSummariesLoad([{ id: 'secret', title: 'Secret', color: null }]));
  await dispatch(fetchLinkPreview('link', url, { isOwn }));
  expect(getContentField(element('link'), 'link')).toEqual({ url, title });
});

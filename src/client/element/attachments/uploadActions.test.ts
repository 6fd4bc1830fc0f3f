import { compact, pick, range } from 'es-toolkit';
import { beforeEach, expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import {
  getContent,
  getContentField,
  getImage,
  getLocation,
  getTitle,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { createNetworkError } from '#common/utils/http/HttpError.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { getErrorNoticeData } from '../../components/error/errorNoticeSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { updateElementAcl } from '../../testing/elementActions.ts';
import { getImageFileSize, type ImageFileData, imageFileLoader } from '../../utils/services/image/imageFileLoader.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { selectCanRedo } from '../../utils/undoRedo/undoRedoSelector.ts';
import { updateElementsIcon } from '../../workspace/toolbar/components/selectionTools/iconTools/popup/iconsPopupActions.ts';
import { createElements } from '../actions/elementCreateActions.ts';
import { elementsPurge } from '../actions/elementLoadActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { replaceImageByElement } from '../image/imageActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getAttachment, hasUploads } from './attachmentsSelector.ts';
import { uploadFileToS3 } from './attachmentsService.ts';
import { createElementsFromFiles } from './createFileElements.ts';
import { keepAddedFiles } from './keepUpload.ts';
import { uploadElementImage, uploadImageAttachment } from './uploadActions.ts';

vi.mock('./attachmentsService.ts');
vi.mock('../../offline/unsaved/deviceShelf.ts', async (importOriginal) => {
  const { createMemoryShelf } = await import('../../offline/unsaved/testing/memoryShelf.ts');
  return { ...(await importOriginal<object>()), deviceShelf: createMemoryShelf() };
});
vi.mock('../../utils/socket/saveCheck.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  waitForEditsSaved: vi.fn(() => async () => true),
}));
vi.mock('../../utils/services/image/imageFileLoader.ts');
vi.mock('../../user/currentUserSelector.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  getCurrentUserIsGuest: () => false,
}));

const PREVIEW = { imageDataUri: 'data:preview', size: { width: 4, height: 3 }, transparent: false };

const finishers = new Map<string, () => void>();

beforeEach(() => {
  finishers.clear();
  vi.mocked(imageFileLoader).mockImplementation(async (file) => ({ ...PREVIEW, file }));
  vi.mocked(uploadFileToS3).mockImplementation(
    ({ name }, _target, { signal }) =>
      new Promise((resolve, reject) => {
        finishers.set(name, () => resolve(`stored/${name}`));
        signal.addEventListener('abort', () => reject(signal.reason));
      }),
  );
});

function setUp() {
  const store = createBoardStore({
    id: 'photo',
    elementType: 'IMAGE',
    location: { parentId: 'board', section: 'CANVAS' },
    content: { image: { original: 'old' }, uploadId: 'first' },
  });
  return {
    ...store,
    upload: (name: string) => store.dispatch(uploadElementImage('photo', new File(['x'], name, { type: 'image/png' }))),
    drop(name: string) {
      const location = { parentId: 'board', section: 'CANVAS' } as const;
      store.dispatch(createElements({ elements: [{ id: 'dropped', elementType: 'IMAGE', location }] }));
      const file = new File(['x'], name, { type: 'image/png' });
      return store.dispatch(uploadElementImage('dropped', file, { transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    },
    getOriginal: (id = 'photo') => getImage(store.element(id))?.original,
    getUploadId: () => getContentField(store.element('photo'), 'uploadId'),
    hasNotice: () => store.dispatched.some(({ type }) => type === 'ERROR_MODAL_OPEN'),
  };
}

const whenSending = (name: string) => vi.waitUntil(() => finishers.get(name));

it('undoes the exchange of a picture even after the service has added its copies', async () => {
  const { upload, dispatch, getOriginal, getUploadId } = setUp();
  const uploading = upload('new.png');
  (await whenSending('new.png'))();
  const image = { ...(await uploading), regular: 'small copy' };
  dispatch({ ...updateElement({ id: 'photo', changes: { image } }), remote: true });
  expect([getOriginal(), getUploadId()]).toEqual(['stored/new.png', null]);

  dispatch(undoAction());
  expect([getOriginal(), getUploadId()]).toEqual(['old', 'first']);
});

it('takes back the preview with a picture that nobody has seen since it was stored', async () => {
  const { upload, dispatch, getState } = setUp();
  dispatch(updateElement({ id: 'photo', changes: { image: null } }));
  const uploading = upload('new.png');
  (await whenSending('new.png'))();
  await uploading;

  dispatch(undoAction());
  expect(getAttachment(getState(), 'photo')).toBeUndefined();
});

it('lets the later of two pictures win, and counts it as running when the first has gone', async () => {
  const { upload, getState, getOriginal, hasNotice } = setUp();
  void upload('first.png');
  await whenSending('first.png');
  const second = upload('second.png');
  const finish = await whenSending('second.png');
  expect(hasUploads(getState())).toBe(true);

  finish();
  await second;
  expect([getOriginal(), hasUploads(getState()), hasNotice()]).toEqual(['stored/second.png', false, false]);
});

it('stores no portrait that a later one has overtaken', async () => {
  const { dispatch } = setUp();
  const choose = (name: string) =>
    dispatch(uploadImageAttachment('ada', new File(['x'], name, { type: 'image/png' }), { imageType: 'AVATAR' }));
  const first = choose('slow.png');
  const finishFirst = await whenSending('slow.png');
  const second = choose('quick.png');
  (await whenSending('quick.png'))();
  finishFirst();
  expect([await first, (await second)?.original]).toEqual([undefined, 'stored/quick.png']);
});

const remove = { type: ELEMENT_DELETE, id: 'photo', remote: true };
const moveTo = (section: string) => ({
  type: ELEMENT_MOVE_MULTI,
  moves: [{ id: 'photo', location: { parentId: 'board', section } }],
});

it.each<[string, Action]>([
  ['a move to the trash', moveTo('TRASH')],
  ["somebody else's batch that trashes and deletes it", createBatchAction({ actions: [moveTo('TRASH'), remove] })],
])('stops an upload on %s, without a notice or a leftover preview', async (_name, action) => {
  const { upload, dispatch, getState, getOriginal, hasNotice } = setUp();
  void upload('new.png');
  await whenSending('new.png');
  dispatch(moveTo('INBOX'));
  expect(hasUploads(getState())).toBe(true);
  dispatch(action);
  expect([hasUploads(getState()), getAttachment(getState(), 'photo'), hasNotice()]).toEqual([false, undefined, false]);
  expect(getOriginal()).not.toBe('stored/new.png');
});

it.each([
  ['photo', 'old'],
  ['dropped', undefined],
])('sends the picture of %s anew when its undo is redone', async (id, before) => {
  const { upload, drop, dispatch, getState, getOriginal } = setUp();
  void (id === 'dropped' ? drop('new.png') : upload('new.png'));
  await whenSending('new.png');
  finishers.clear();
  dispatch(undoAction());
  expect([getOriginal(id), hasUploads(getState())]).toEqual([before, false]);

  dispatch(redoAction());
  (await whenSending('new.png'))();
  await vi.waitUntil(() => !hasUploads(getState()));
  expect(getOriginal(id)).toBe('stored/new.png');
});

it('stops a picture in whose place an icon is chosen, until that is undone', async () => {
  const { upload, dispatch, element, getState, getOriginal } = setUp();
  const uploading = upload('new.png');
  await whenSending('new.png');
  finishers.clear();
  dispatch(updateElementsIcon({ id: 'tree' }, compact([element('photo')])));
  expect([getOriginal(), hasUploads(getState())]).toEqual([undefined, false]);

  dispatch(undoAction());
  (await whenSending('new.png'))();
  await uploading;
  expect(getOriginal()).toBe('stored/new.png');
});

it('keeps the redo of what was undone while a picture was on its way', async () => {
  const { upload, dispatch, element } = setUp();
  const uploading = upload('new.png');
  await whenSending('new.png');
  dispatch(updateElement({ id: 'photo', changes: { title: 'Pond' } }));
  dispatch(undoAction());
  finishers.get('new.png')?.();
  await uploading;
  dispatch(redoAction());
  expect(getTitle(element('photo'))).toBe('Pond');
});

it('only shows the picture of somebody who cannot save', async () => {
  const { upload, dispatch, getState } = setUp();
  dispatch(updateElementAcl({ id: 'board', acl: { ada: 3 } }));
  await upload('new.png');
  expect([getAttachment(getState(), 'photo')?.data?.dataUri, finishers.size]).toEqual(['data:preview', 0]);
  expect(hasUploads(getState())).toBe(false);
});

it('sends a picture while its preview is still being made', async () => {
  const { upload, getOriginal } = setUp();
  const preview = Promise.withResolvers<ImageFileData>();
  vi.mocked(imageFileLoader).mockReturnValueOnce(preview.promise);
  const uploading = upload('huge.png');
  (await whenSending('huge.png'))();
  preview.resolve({ ...PREVIEW, file: new File([], 'huge.png') });
  await uploading;
  expect(getOriginal()).toBe('stored/huge.png');
});

it('does not wait for ever for a preview', async () => {
  const { upload, getOriginal, getState } = setUp();
  vi.mocked(imageFileLoader).mockReturnValueOnce(new Promise(() => {}));
  const uploading = upload('new.png');
  const finish = await whenSending('new.png');
  vi.useFakeTimers();
  finish();
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  await uploading;
  expect([getOriginal(), hasUploads(getState())]).toEqual(['stored/new.png', false]);
});

it('lets an undo that comes while a file is still being read take back the file, not the step before it', async () => {
  const { dispatch, element, getState } = setUp();
  vi.mocked(getImageFileSize).mockResolvedValue(PREVIEW.size);
  const count = () => getElements(getState()).size;
  const before = count();
  dispatch(updateElement({ id: 'photo', changes: { caption: 'An oak' } }));
  const files = [new File(['x'], 'new.png', { type: 'image/png' })];
  void dispatch(createElementsFromFiles({ files, location: { parentId: 'board', section: 'CANVAS' } }));
  dispatch(undoAction());
  await vi.waitUntil(() => selectCanRedo(getState()));
  expect([count(), getContentField(element('photo'), 'caption')]).toEqual([before, 'An oak']);
});

it('looks into a few of many files at a time, and makes all their places at once', async () => {
  const { dispatch, getState } = setUp();
  let [reading, most] = [0, 0];
  vi.mocked(uploadFileToS3).mockResolvedValue('stored');
  vi.mocked(getImageFileSize).mockImplementation(async () => {
    reading += 1;
    most = Math.max(most, reading);
    await delay(0);
    reading -= 1;
    return PREVIEW.size;
  });
  const files = range(30).map((at) => new File(['x'], `${at}.png`, { type: 'image/png' }));
  const count = () => getElements(getState()).size;
  const before = count();
  void dispatch(createElementsFromFiles({ files, location: { parentId: 'board', section: 'CANVAS' } }));
  await vi.waitUntil(() => count() > before);
  expect(count()).toBe(before + 30);
  expect(most).toBeLessThan(10);
});

it('puts back the image that was replaced by one whose upload then fails', async () => {
  const { dispatch, element } = setUp();
  const [target, upload] = [Promise.withResolvers<string>(), Promise.withResolvers<string>()];
  vi.mocked(getImageFileSize).mockResolvedValue(PREVIEW.size);
  vi.mocked(uploadFileToS3).mockImplementationOnce((_file, { elementId }) => {
    target.resolve(elementId);
    return upload.promise;
  });
  const files = [new File(['x'], 'new.png', { type: 'image/png' })];
  const creating = dispatch(createElementsFromFiles({ files, location: { parentId: 'board', section: 'CANVAS' } }));
  const id = await target.promise;
  const getSection = () => getLocation(element('photo'))?.section;

  dispatch(replaceImageByElement(element('photo') ?? {}, element(id) ?? {}));
  await vi.waitUntil(() => getSection() === 'TRASH');
  upload.reject(new Error('refused'));
  await creating;
  expect([getSection(), element(id)]).toEqual(['CANVAS', undefined]);
});

it.each(['before', 'after'])('sends a file into a copy that was made %s its element was deleted', async (moment) => {
  const { dispatch, getState, element, getOriginal } = setUp();
  vi.mocked(getImageFileSize).mockResolvedValue(PREVIEW.size);
  const files = [new File(['x'], 'new.png', { type: 'image/png' })];
  const location = { parentId: 'board', section: 'CANVAS' } as const;
  void dispatch(createElementsFromFiles({ files, location }, dispatch(keepAddedFiles(files))));
  await whenSending('new.png');
  finishers.clear();

  const [id] = [...getElements(getState()).keys()].slice(-1);
  const copy = {
    id: 'copy',
    elementType: 'IMAGE' as const,
    location,
    content: pick(getContent(element(id)) ?? {}, ['uploadId']),
  };
  const steps = [createElements({ elements: [copy] }), { type: ELEMENT_DELETE, id }];
  for (const step of moment === 'before' ? steps : steps.reverse()) dispatch(step as Action);
  (await whenSending('new.png'))();
  await vi.waitFor(() => expect(getOriginal('copy')).toBe('stored/new.png'));
});

it.each([
  ['the connection has broken', createNetworkError({ url: 'storage' })],
  ['the service did not know its element yet', Object.assign(new Error('Forbidden'), { response: { status: 403 } })],
])('sends a file anew after %s', async (_name, error) => {
  vi.useFakeTimers();
  const { upload, getOriginal, hasNotice } = setUp();
  vi.mocked(uploadFileToS3).mockRejectedValueOnce(error);
  const uploading = upload('new.png');
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();

  (await whenSending('new.png'))();
  await uploading;
  expect([getOriginal(), hasNotice()]).toEqual(['stored/new.png', false]);
});

it.each([
  ['offers a file whose element the service does not have', elementsPurge, ['new.png']],
  ['says nothing of one that was taken back', () => undoAction(), []],
  [
    'says nothing of one that was taken back, and is then found missing',
    (...missing: Parameters<typeof elementsPurge>): AppThunk =>
      (dispatch) => {
        dispatch(undoAction());
        dispatch(elementsPurge(...missing));
      },
    [],
  ],
])('%s', async (_name, end, offered) => {
  const { dispatch, getState } = setUp();
  vi.mocked(getImageFileSize).mockResolvedValue(PREVIEW.size);
  const files = [new File(['x'], 'new.png', { type: 'image/png' })];
  const location = { parentId: 'board', section: 'CANVAS' } as const;
  void dispatch(createElementsFromFiles({ files, location }, dispatch(keepAddedFiles(files))));
  await whenSending('new.png');

  const [id] = [...getElements(getState()).keys()].slice(-1);
  dispatch(end([id], []));
  await delay(0);
  expect(hasUploads(getState())).toBe(false);
  const { lostFiles = [] } = getErrorNoticeData(getState()) ?? {};
  expect(lostFiles.map(({ filename }) => filename)).toEqual(offered);
});

it('sends a file after an outage only when the service has its element', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('navigator', { onLine: false });
  const { upload } = setUp();
  vi.mocked(uploadFileToS3).mockRejectedValueOnce(createNetworkError({ url: 'storage' }));
  void upload('new.png');
  await vi.advanceTimersByTimeAsync(5000);

  const saving = Promise.withResolvers<boolean>();
  vi.mocked(waitForEditsSaved).mockReturnValueOnce(() => saving.promise);
  vi.unstubAllGlobals();
  await vi.advanceTimersByTimeAsync(5000);
  expect([...finishers.keys()]).toEqual([]);
  saving.resolve(true);
  await vi.advanceTimersByTimeAsync(0);
  expect([...finishers.keys()]).toEqual(['new.png']);
  vi.useRealTimers();
});

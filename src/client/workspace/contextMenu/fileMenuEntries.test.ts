import { expect, it, vi } from 'vitest';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { downloadFile } from '../../element/attachments/downloadFile.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { getFileMenuEntries } from './fileMenuEntries.ts';

vi.mock('../../element/attachments/downloadFile.ts', () => ({ downloadFile: vi.fn(async () => {}) }));

it('downloads the original of a cropped picture under the name that it was dropped with', () => {
  const content = {
    uploadFilename: 'Äpfel.png',
    image: { original: 'https://files.test/storage/b/edited.png' },
    originalImage: { original: 'https://files.test/storage/a/_pfel.png' },
  };
  const state = stateAfter(
    loadTestElements({ id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } }),
  );
  const rows = getFileMenuEntries(state, [buildElementRecord({ elementType: 'IMAGE', content })]);
  const download = rows.find((row) => !!row && typeof row === 'object' && 'onSelect' in row);
  expect(download).toMatchObject({ label: 'Download Original Image' });
  download?.onSelect();
  expect(vi.mocked(downloadFile).mock.lastCall?.slice(0, 2)).toEqual([content.originalImage.original, 'Äpfel.png']);
});

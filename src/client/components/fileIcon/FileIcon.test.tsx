/*
 * Renders icons in a store with the dark theme and compares each with a short description of its
 * picture. A last test checks that every kind of file has a mark and a large picture.
 */
import { render, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it } from 'vitest';
import { FileType } from '#common/files/fileKinds.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { setTheme } from '../../theme/themeActions.ts';
import { THEMES } from '../../theme/themeConstants.ts';
import { FileIcon } from './FileIcon.tsx';
import { getFileIconKey, getFileIconName } from './fileIconUtils.ts';
import { fileIcons } from './icons/fileIcons.ts';
import { marks } from './icons/marks.ts';

/**
 * Gives the second class, the width and the colour, as in "file-zip 32 #F2F2F2". A missing colour
 * joins as nothing, and `trim` drops the space it leaves. Without a picture the raw markup is
 * returned, so an empty string proves that not even the box was drawn.
 */
function describePicture(container: HTMLElement) {
  const svg = container.querySelector('.FileIcon > svg');
  if (!svg) return container.innerHTML;
  return [svg.classList[1], svg.getAttribute('width'), svg.getAttribute('color')].join(' ').trim();
}

it.each([
  ['the kind in the theme in use', { fileType: 'ZIP' }, 'file-zip 32 #F2F2F2'],
  ['the theme that is asked for', { fileType: 'ZIP', iconTheme: 'light', iconStyle: 'mini' }, 'file-zip 16 #323B4A'],
  ['a bare page for an unknown kind', { fileType: 'constructor' }, 'file-file 32'],
  ['a film that is only heard as audio', { fileType: 'VIDEO', audioOnly: true }, 'file-audio 32 #FF6DD4'],
  ['a name before all else', { iconName: 'file-3d', audioOnly: true, iconStyle: 'large' }, 'file-3-d 56 #F2F2F2'],
  ['not even a box where the style lacks the kind', { iconName: 'file-otf', iconStyle: 'large' }, ''],
] as const)('shows %s', async (_, props, expected) => {
  const store = createAppStore([]);
  store.dispatch(setTheme(THEMES.DARK));
  const { container } = render(
    <Provider store={store}>
      <FileIcon {...props} />
    </Provider>,
  );
  // The pictures are imported on first use. Until then a placeholder without a colour stands
  // there, so "file-zip 32" does not match yet.
  await waitFor(() => expect(describePicture(container)).toBe(expected));
});

it('has a picture for every kind of file, also as large as it stands on a board', () => {
  const names = Object.values(FileType).map(getFileIconName);
  // The light theme stands for both, since `drawAll` makes each kind in both. Names that lack a
  // picture are listed in the failure.
  expect(names.filter((name) => !(name in marks && getFileIconKey(name, 'large', 'light') in fileIcons))).toEqual([]);
});

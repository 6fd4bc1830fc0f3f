import { fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished } from 'vitest';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { FileMediaPlayer } from './FileMediaPlayer.tsx';

const show = (id: string) =>
  renderWithStores(
    <FileMediaPlayer
      element={buildElementRecord()}
      {...{ elementId: id, playerId: id, url: `/${id}.mp4`, playerType: 'VIDEO', isInteractive: true }}
    />,
  );

it.each([true, undefined])('offers full screen only in a browser that has it: %s', (fullscreenEnabled) => {
  Object.assign(document, { fullscreenEnabled });
  onTestFinished(() => void Object.assign(document, { fullscreenEnabled: undefined }));
  show('film');
  expect(screen.queryByLabelText('Full screen') !== null).toBe(!!fullscreenEnabled);
});

it('keeps the sound of each player, and mutes no other', () => {
  const first = show('pond');
  fireEvent.keyDown(screen.getByRole('button', { name: 'Mute' }), { key: 'ArrowDown' });
  fireEvent.click(screen.getByRole('button', { name: 'Mute' }));
  first.unmount();

  const second = show('meadow');
  expect(second.container.querySelector('video')).toMatchObject({ muted: false, volume: 0.9 });
  fireEvent.keyDown(screen.getByRole('button', { name: 'Mute' }), { key: 'ArrowDown' });
  second.unmount();

  expect(show('pond').container.querySelector('video')).toMatchObject({ muted: true, volume: 0.9 });
});

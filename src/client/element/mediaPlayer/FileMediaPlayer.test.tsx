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

it('goes on from where a muted film was left', () => {
  function showFilm(currentTime: number) {
    const view = show('stream');
    const film = view.container.querySelector('video') as HTMLVideoElement;
    Object.defineProperty(film, 'currentTime', { value: currentTime, writable: true });
    return { ...view, film };
  }
  const first = showFilm(3);
  fireEvent.timeUpdate(first.film);
  first.unmount();

  const { film } = showFilm(0);
  // A browser tells so of each sound that isn't its own default.
  fireEvent.volumeChange(film);
  fireEvent.durationChange(film);
  expect(film.currentTime).toBe(3);
});

it('moves its slider before the film answers', () => {
  const film = show('tour').container.querySelector('video') as HTMLVideoElement;
  Object.defineProperty(film, 'duration', { value: 60 });
  fireEvent.durationChange(film);
  const slider = screen.getByRole('slider', { name: 'Position' });
  fireEvent.change(slider, { target: { value: '0.5' } });
  expect(slider).toHaveProperty('value', '0.5');
});

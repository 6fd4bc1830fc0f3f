import { screen } from '@testing-library/react';
import { expect, it, onTestFinished } from 'vitest';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { FileMediaPlayer } from './FileMediaPlayer.tsx';

it.each([true, undefined])('offers full screen only in a browser that has it: %s', (fullscreenEnabled) => {
  Object.assign(document, { fullscreenEnabled });
  onTestFinished(() => void Object.assign(document, { fullscreenEnabled: undefined }));
  const film = { element: buildElementRecord(), elementId: 'film', playerId: 'film', url: '/film.mp4' };
  renderWithStores(<FileMediaPlayer {...film} playerType="VIDEO" isInteractive />);
  expect(screen.queryByLabelText('Full screen') !== null).toBe(!!fullscreenEnabled);
});

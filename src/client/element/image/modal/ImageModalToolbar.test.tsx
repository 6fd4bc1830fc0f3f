import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { ImageModalViewToolbar } from './ImageModalToolbar.tsx';

it.each(['Draw', 'Crop/rotate'])('takes no second of two quick clicks for "%s"', (name) => {
  const act = vi.fn();
  renderWithStores(
    <ImageModalViewToolbar element={buildElementRecord()} elementId="photo" onCrop={act} onDraw={act} />,
  );
  fireEvent.click(screen.getByText(name), { detail: 2 });
  expect(act).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText(name), { detail: 1 });
  expect(act).toHaveBeenCalledOnce();
});

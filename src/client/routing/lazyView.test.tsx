import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { lazyView } from './lazyView.tsx';

it('asks once for the code of a view, however often a board shows it', async () => {
  const load = vi.fn(async () => ({ Tile: () => <img alt="" /> }));
  const Tile = lazyView(load, 'Tile');
  render([<Tile key="a" />, <Tile key="b" />]);
  expect(await screen.findAllByRole('presentation')).toHaveLength(2);
  expect(load).toHaveBeenCalledOnce();
});

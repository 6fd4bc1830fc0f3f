import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { InstallPage } from './InstallPage.tsx';
import { captureInstallPrompt } from './installPrompt.ts';

it('offers to install once for each time that the browser allows it, which may come after the page', () => {
  captureInstallPrompt();
  renderWithStores(<InstallPage />);
  const getButton = () => screen.queryByRole('button', { name: 'Install it now' });
  const prompt = vi.fn(async () => ({ outcome: 'dismissed' }));
  for (const count of [1, 2]) {
    expect(getButton()).toBeNull();
    act(() => void window.dispatchEvent(Object.assign(new Event('beforeinstallprompt'), { prompt })));
    fireEvent.click(getButton() as HTMLElement);
    expect(prompt).toHaveBeenCalledTimes(count);
  }
});

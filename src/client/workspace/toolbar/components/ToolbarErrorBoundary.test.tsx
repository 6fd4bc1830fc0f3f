import { fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { ToolbarErrorBoundary } from './ToolbarErrorBoundary.tsx';

function BrokenTool(): never {
  throw new Error('No picture');
}

it('puts a tool that explains the failure in place of a broken toolbar', async () => {
  const logError = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logError.mockRestore());
  renderWithStores(
    <div id="app">
      <div className="Workspace workspace-ready">
        <ToolbarErrorBoundary>
          <BrokenTool />
        </ToolbarErrorBoundary>
      </div>
    </div>,
  );

  fireEvent.click(screen.getByRole('button', { name: /More info/ }));
  expect(await screen.findByText('Something went wrong in the Toolbar')).toBeTruthy();
});

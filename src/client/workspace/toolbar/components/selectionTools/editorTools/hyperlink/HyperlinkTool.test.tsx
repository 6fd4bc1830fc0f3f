import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { TEXT_TOOLS } from '#client/workspace/toolbar/config/toolDefinitions/toolbarTextToolConfig.ts';
import { HyperlinkTool } from './HyperlinkTool.tsx';

const finishLinkEdit = vi.hoisted(() => vi.fn());
vi.mock('../formatters/useTextFormatter.ts', () => {
  const formatter = { getLinkUrl: () => '', hasRange: () => true, startLinkEdit: () => finishLinkEdit };
  return {
    useFormatterTest: (test: (given: object) => boolean) => test(formatter),
    useFormatterCallback: (run: (given: object) => void) => () => run(formatter),
  };
});

const renderTool = () =>
  renderWithStores(
    <div id="app">
      <div className="Workspace workspace-ready" />
      <HyperlinkTool item={{ ...TEXT_TOOLS.TEXT_HYPERLINK, uid: 'link' }} />
    </div>,
  );

it.each([
  ['example.com/a', 'example.com/a'],
  ['javascript:alert(1)', undefined],
])('a press elsewhere makes of the typed %j the link %j', (typed, url) => {
  const { store } = renderTool();
  fireEvent.click(screen.getByRole('button', { name: /Link/ }));
  fireEvent.change(screen.getByLabelText('Link address'), { target: { value: typed } });
  act(() => void store.dispatch(closePopup('link', false)));
  expect(finishLinkEdit).toHaveBeenLastCalledWith(url);
});

it('the key opens it on a Greek keyboard, too', () => {
  renderTool();
  const text = document.body.appendChild(document.createElement('p'));
  Object.defineProperty(text, 'isContentEditable', { value: true });
  fireEvent.keyDown(text, { key: 'κ', code: 'KeyK', ctrlKey: true });
  screen.getByLabelText('Link address');
});

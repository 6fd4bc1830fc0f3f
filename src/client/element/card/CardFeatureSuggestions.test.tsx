import { act, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { createBoardStore } from '../../testing/boardStore.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { CardFeatureSuggestions } from './CardFeatureSuggestions.tsx';

it('offers to make a document of a note whose text is drawn high, and takes the question away softly', () => {
  vi.useFakeTimers();
  fakeResizeObserver.install();
  const store = createBoardStore({ id: 'note', elementType: 'CARD', content: { textContent: 'short' } });
  const draw = (isDue: boolean) => (
    <Provider store={store}>
      <div id={getDomElementId('note')}>
        <div className="CardTiptapEditor">short</div>
      </div>
      <CardFeatureSuggestions
        {...{ elementId: 'note', currentBoardId: 'board', gridSize: 10, isDue }}
        element={store.element('note') as NonNullable<ReturnType<typeof store.element>>}
      />
    </Provider>
  );
  const { rerender } = render(draw(true));
  const findQuestion = () => screen.queryByText('Convert to document?');
  const reportHeight = (height: number) =>
    fakeResizeObserver.report({ target: screen.getByText('short'), contentRect: { height } });

  reportHeight(550);
  expect(findQuestion()).toBeNull();
  reportHeight(551);
  expect(findQuestion()).not.toBeNull();

  rerender(draw(false));
  expect(findQuestion()?.closest('.slide-leave')).not.toBeNull();
  act(() => vi.advanceTimersByTime(300));
  expect(findQuestion()).toBeNull();
  vi.useRealTimers();
});

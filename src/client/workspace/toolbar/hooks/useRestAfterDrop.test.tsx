import { fireEvent } from '@testing-library/react';
import { useRef } from 'react';
import { expect, it } from 'vitest';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { getActiveTooltipId } from '#client/components/tooltips/tooltipSelector.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { useRestAfterDrop } from './useRestAfterDrop.ts';

function Tools() {
  const ref = useRef<HTMLElement>(null);
  useRestAfterDrop(ref);
  return (
    <aside ref={ref}>
      <TooltipSource enabled triggerOnMouseEnter tooltipText="Center text">
        Center
      </TooltipSource>
    </aside>
  );
}

it('shows no tip where a drag has begun until the pointer has moved', () => {
  const { store, getByText } = renderWithStores(<Tools />);
  const tool = getByText('Center');
  fireEvent.drop(window);
  fireEvent.pointerEnter(tool);
  expect(getActiveTooltipId(store.getState())).toBeFalsy();

  fireEvent.pointerLeave(tool);
  fireEvent.pointerMove(window);
  fireEvent.pointerEnter(tool);
  expect(getActiveTooltipId(store.getState())).toBeTruthy();
});

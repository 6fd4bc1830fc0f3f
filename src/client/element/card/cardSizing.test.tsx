import { render, screen } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { expect, it } from 'vitest';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { cardContainerStyle } from './cardSizeUtil.ts';
import { ResizableCardEditorContainer } from './ResizableCardEditorContainer.tsx';

type Props = Partial<ComponentProps<typeof ResizableCardEditorContainer>>;

it.each<[ElementContent, Props, object]>([
  [{}, {}, {}],
  [{ maxHeight: 20 }, {}, { maxHeight: 200 }],
  [{ maxHeight: 20 }, { isEditingText: true }, {}],
  [{ maxHeight: 20, autoHeight: true }, {}, {}],
  [{ maxHeight: 20, minHeight: 30 }, { isEditingText: true }, { minHeight: 300 }],
  [{ maxHeight: 20 }, { tempContainerHeight: 90 }, { height: 90 }],
])('sizes a note of %j with %j as %j', (content, props, expected) => {
  const element = buildElementRecord({ content });
  expect({ ...cardContainerStyle({ element, gridSize: 10, ...props }) }).toEqual(expected);
});

it.each<[number, Props, boolean]>([
  [166, {}, false],
  [167, {}, true],
  [167, { transparent: true }, false],
  [167, { isEditingText: true }, false],
  [100, { tempContainerHeight: 120 }, true],
])('fades %d pixels of text in a note of 200 with %j: %s', (height, props, expected) => {
  fakeResizeObserver.install();
  const { container } = render(
    <ResizableCardEditorContainer
      element={buildElementRecord({ content: { maxHeight: 20 } })}
      gridSize={10}
      renderText={(editorRef) => <div ref={editorRef}>text</div>}
      {...props}
    />,
  );
  fakeResizeObserver.report({ target: screen.getByText('text'), contentRect: { height } });
  expect(container.querySelector('.CardOverflowOverlay.show') !== null).toBe(expected);
});

import { act, render } from '@testing-library/react';
import { Suspense, use } from 'react';
import { expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { StaticText } from './StaticText.tsx';

it('shows what was written while the text was hidden behind something that loads', async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  const Loading = () => use(promise);
  const draw = (text: string, isLoading = true) => (
    <Suspense>
      <StaticText content={convertSimpleStringToTiptapContent(text)} />
      {isLoading && <Loading />}
    </Suspense>
  );
  const { container, rerender } = render(draw('Oak', false));
  await act(async () => rerender(draw('Oak')));
  await act(async () => rerender(draw('Pine')));
  await act(async () => resolve('.'));
  expect(container.textContent).toBe('Pine.');
});

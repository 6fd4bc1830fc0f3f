import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { getSpokenText } from './spokenText.ts';

it('reads block by block, and leaves out letters that are only a picture', () => {
  const { container } = render(
    <div>
      <div aria-hidden>GA</div>
      <div>
        Gar<b>den</b>
      </div>
      <div>4 cards</div>
    </div>,
  );
  expect(getSpokenText(container)).toBe('Garden 4 cards');
});

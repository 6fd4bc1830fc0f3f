import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ElementPaperIcon } from './ElementPaperIcon.tsx';

it.each([
  [{ gridSize: 8 }, '0 0 47 60', '33,1 46,14 33,14'],
  [{ gridSize: 9, inList: true }, '0 0 45 56', '33,1 44,12 33,12'],
  [{ gridSize: 10, inList: true, documentMode: true }, '0 0 42 52', '31,1 41,11 31,11'],
])('keeps the sheet and its fold on whole pixels with %j', (props, viewBox, flap) => {
  const { container } = render(<ElementPaperIcon {...props} />);
  expect(container.querySelector('svg')?.getAttribute('viewBox')).toBe(viewBox);
  expect(container.querySelector('[filter]')?.getAttribute('points')).toBe(flap);
});

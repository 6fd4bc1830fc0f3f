/*
 * Tests which addresses an anchor accepts, how it answers keyboard and mouse, and that a plain
 * button leaves its form alone.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { AnchorButton } from './AnchorButton.tsx';
import { Button } from './Button.tsx';

// The URL parser drops the leading space and the line break and lowercases the scheme, so the
// disguised script address is still recognised. SVG data is refused although it is an image.
it.each([
  ['https://a.example/plan.pdf', true],
  ['/files/plan.pdf', true],
  ['mailto:help@a.example', true],
  ['data:image/png;base64,AAAA', true],
  [' Java\nScript:alert(1)', false],
  ['data:text/html,<script></script>', false],
  ['data:image/svg+xml,<svg/>', false],
])('links to %j: %s', (href, isLinked) => {
  render(<AnchorButton href={href}>Open</AnchorButton>);
  expect(screen.getByText('Open').hasAttribute('href')).toBe(isLinked);
});

it('lets the keyboard press an anchor without an address, and nobody a disabled one', async () => {
  const onClick = vi.fn();
  const { rerender } = render(<AnchorButton onClickFn={onClick}>Back</AnchorButton>);
  // Tab reaches the anchor only through the tabIndex it gets for lacking an address.
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  expect(onClick).toHaveBeenCalledOnce();

  rerender(
    <AnchorButton onClickFn={onClick} disabled>
      Back
    </AnchorButton>,
  );
  await userEvent.click(screen.getByText('Back'));
  // The mock is not reset, so the one call is still the earlier Enter.
  expect(onClick).toHaveBeenCalledOnce();
});

it('does not submit the form around a plain button', async () => {
  const onSubmit = vi.fn();
  render(
    <form onSubmit={onSubmit}>
      <Button>Cancel</Button>
    </form>,
  );
  await userEvent.click(screen.getByRole('button'));
  expect(onSubmit).not.toHaveBeenCalled();
});

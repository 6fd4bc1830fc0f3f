/*
 * Renders two avatars side by side, one with a picture that fails to draw. Both must end up as
 * "AT": the first through the error boundary's fallback, the second because it has no picture.
 */
import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { UserAvatarType } from './UserAvatarType.tsx';

it('shows the initials of somebody whose picture is damaged, and leaves the others alone', () => {
  const name = { givenName: 'Ada', familyName: 'Tester' };
  const damaged = { original: 'a.png', thumb: { a: 1 } };
  const { container } = render(
    <>
      <UserAvatarType user={{ _id: 'a', name, image: damaged }} sizePx={30} />
      <UserAvatarType user={{ _id: 'b', name }} sizePx={30} />
    </>,
    { onCaughtError: () => {} },
  );
  expect(container.textContent).toBe('ATAT');
});

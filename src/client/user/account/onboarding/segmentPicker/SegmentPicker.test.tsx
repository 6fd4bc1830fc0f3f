import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { SheetPortalMountPoint } from '#client/mobile/structural/sheet/SheetPortal.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { SegmentPicker } from './SegmentPicker.tsx';
import { SegmentPickerSheet } from './SegmentPickerSheet.tsx';

const other = { title: 'Other', showTextEntry: true, textEntryPlaceholder: 'Which?' };
const skillsConfig = {
  skillsPanelTitle: 'Skills',
  skills: [
    { id: 'film', title: 'Film' },
    { id: 'art', title: 'Art' },
    { id: 'own', ...other },
  ],
  companySizeOptions: [{ id: '1', title: 'Just me' }],
};
const contexts = [
  { id: 'work', title: 'Work', skillsConfig },
  { id: 'other', ...other, skillsConfig },
];

/** Clicks each text, or types it after a ">". Answers what was sent. */
function answer(...steps: string[]) {
  const onSubmit = vi.fn();
  renderWithStores(
    <SegmentPicker data={{ contextPanelTitle: 'Context', contexts }} onSubmit={onSubmit} onSkip={() => {}} />,
  );
  for (const step of steps) {
    if (step.startsWith('>')) fireEvent.change(screen.getByRole('textbox'), { target: { value: step.slice(1) } });
    else fireEvent.click(screen.getByText(step));
  }
  fireEvent.click(screen.getByText('Get started'));
  return onSubmit.mock.lastCall?.[0];
}

it.each([
  [['Work', 'Art', 'Film', 'Just me'], { userSegment: 'art', segments: ['work', 'art', 'film', 'company-size:1'] }],
  [['Work', 'Art', 'Film', 'Art'], { userSegment: 'film', segments: ['work', 'film'] }],
  [['Work', 'Art', 'Just me', 'Back', 'Work', 'Film'], { userSegment: 'film', segments: ['work', 'film'] }],
  [
    ['Other', '> Club ', 'Continue', 'Other', '>Bees'],
    { userSegment: 'generic', segments: ['other', 'context:Club', 'skill:Bees'] },
  ],
  [['Work', 'Just me'], undefined],
])('after %j', (steps, expected) => {
  expect(answer(...steps)).toEqual(expected);
});

it('waits on a phone until the text is left', async () => {
  renderWithStores(<textarea />);
  screen.getByRole('textbox').focus();
  renderWithStores(
    <>
      <SegmentPickerSheet />
      <SheetPortalMountPoint />
    </>,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
  );
  expect(screen.queryByRole('dialog')).toBeNull();
  screen.getByRole('textbox').blur();
  await screen.findByRole('dialog', { name: 'Welcome' });
});

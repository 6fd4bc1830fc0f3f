/*
 * Drives `Tabs` by keyboard and mouse with three tabs, the middle one disabled.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { Tab } from './Tab.tsx';
import { Tabs } from './Tabs.tsx';

it('moves between tabs with the arrows, round the end and past a disabled one', async () => {
  const tabs = ['a', 'b', 'c'].map((id) => (
    <Tab key={id} tabId={id} disabled={id === 'b'}>
      {id}
    </Tab>
  ));
  render(
    <Tabs tabs={tabs} initialActiveTab="a">
      {(id) => id}
    </Tabs>,
  );
  // The panel's content is the active id itself, so its text tells which tab is selected.
  const shown = () => screen.getByRole('tabpanel').textContent;

  // Focus lands on "a", since the inactive tabs have a `tabIndex` of -1.
  await userEvent.tab();
  await userEvent.keyboard('{ArrowRight}');
  expect(shown()).toBe('c');
  await userEvent.keyboard('{ArrowRight}');
  expect(shown()).toBe('a');
  await userEvent.click(screen.getByRole('tab', { name: 'b' }));
  expect(shown()).toBe('a');
});

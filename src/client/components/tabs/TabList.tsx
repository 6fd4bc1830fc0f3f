/*
 * Lays out the tabs in a row and clones each one to give it the shared selection. One key handler
 * on the row serves them all.
 */
import { cloneElement, type KeyboardEvent, type ReactElement } from 'react';
import type { TabProps, TabSelection } from './Tab.tsx';
import './TabList.scss';

function moveByKey(event: KeyboardEvent<HTMLElement>) {
  const tabs = [...event.currentTarget.querySelectorAll<HTMLElement>('.Tab:not(.disabled)')];
  const index = tabs.indexOf(event.target as HTMLElement);
  // With three tabs, right from index 2 wraps to 0, and left from 0 gives -1, which `at` reads as
  // the last tab.
  const target = { ArrowRight: (index + 1) % tabs.length, ArrowLeft: index - 1, Home: 0, End: -1 }[event.key];
  if (target === undefined) return;
  event.preventDefault();
  // The arrow keys end here: they would also move the selected elements behind a popup.
  event.stopPropagation();
  tabs.at(target)?.focus();
  tabs.at(target)?.click();
}

export function TabList({ tabs, ...selection }: TabSelection & { tabs?: ReactElement<TabProps>[] }) {
  if (!tabs?.length) return null;
  return (
    <div className="TabList" role="tablist" onKeyDown={moveByKey}>
      {tabs.map((tab) => cloneElement(tab, { ...selection, key: tab.props.tabId }))}
    </div>
  );
}

/*
 * Draws one tab as a button that compares its own id with the active one.
 */
import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { Button } from '../buttons/Button.tsx';

/** What a `TabList` hands to each of its tabs. */
export type TabSelection = { activeTab?: string; setTab?: (tabId: string) => void; panelId?: string };

/**
 * The selection props are optional because a tab is created without them; `TabList` fills them in
 * when it clones the tab.
 */
export type TabProps = TabSelection & { tabId: string; disabled?: boolean; className?: string; children: ReactNode };

/**
 * The Tab key reaches the active tab alone, or every tab while none is active.
 */
export function Tab({ tabId, disabled, className, activeTab, setTab, panelId, children }: TabProps) {
  const active = activeTab === tabId;
  return (
    <Button
      id={panelId && `${panelId}-${tabId}`}
      className={classNames('Tab', className, { active, disabled })}
      role="tab"
      aria-selected={active}
      aria-controls={panelId}
      aria-disabled={disabled}
      tabIndex={active || activeTab === undefined ? 0 : -1}
      onClickFn={disabled ? undefined : () => setTab?.(tabId)}
    >
      {children}
    </Button>
  );
}

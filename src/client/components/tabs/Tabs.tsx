/*
 * Holds the active tab's id, gives it to the tab row together with its setter, and calls
 * `children` and `footer` with it to draw the matching content.
 */
import { type ReactElement, type ReactNode, useId, useState } from 'react';
import { classNames } from '../../utils/classNames.ts';
import type { TabProps } from './Tab.tsx';
import { TabList } from './TabList.tsx';
import './Tabs.scss';

type TabsProps = {
  tabs?: ReactElement<TabProps>[];
  initialActiveTab?: string;
  className?: string;
  children: (activeTab: string | undefined) => ReactNode;
  footer?: (activeTab: string | undefined) => ReactNode;
};

export function Tabs({ tabs, initialActiveTab, className, children, footer }: TabsProps) {
  // The initial tab counts on mount alone; a later change of the prop has no effect.
  const [activeTab, setTab] = useState(initialActiveTab);
  // Keeps the ids of several `Tabs` on one page apart.
  const panelId = useId();

  return (
    <div className={classNames('Tabs', className)}>
      <TabList tabs={tabs} activeTab={activeTab} setTab={setTab} panelId={panelId} />
      <div
        id={panelId}
        className="tab-panels"
        role="tabpanel"
        aria-labelledby={activeTab && `${panelId}-${activeTab}`}
        data-scrollable="true"
      >
        {children(activeTab)}
      </div>
      {footer?.(activeTab)}
    </div>
  );
}

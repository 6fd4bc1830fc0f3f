import type { MouseEvent, ReactNode } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { useSheetContext } from '../SheetContext.ts';
import './SheetMenu.scss';

export type SheetMenuItem = {
  label: string;
  icon?: ReactNode;
  onClick: (event: MouseEvent) => void;
  visible?: boolean;
  dismissSheetOnSelect?: boolean;
  isFatal?: boolean;
};

export function SheetMenu({ menuItems }: { menuItems: readonly SheetMenuItem[] }) {
  const { dispatchCloseSheet } = useSheetContext();

  function select(item: SheetMenuItem, event: MouseEvent) {
    event.preventDefault();
    item.onClick(event);
    if (item.dismissSheetOnSelect) dispatchCloseSheet();
  }

  return (
    <ul className="SheetMenu">
      {menuItems
        .filter(({ visible }) => visible !== false)
        .map((item) => (
          <li key={item.label}>
            <Button className={classNames({ fatal: item.isFatal })} onClick={(event) => select(item, event)}>
              {item.icon}
              {item.label}
            </Button>
          </li>
        ))}
    </ul>
  );
}

import type { ComponentType } from 'react';
import type { ToolbarItem, ToolListProps, ToolViewProps } from '../toolbarTypes.ts';

type ToolbarItemsListProps = ToolListProps & {
  items: readonly ToolbarItem[];
  getComponent?: (item: ToolbarItem) => ComponentType<ToolViewProps> | undefined;
};

const getDesktopComponent = (item: ToolbarItem) => item.component;
const EmptyTool = () => <div />;

export const ToolbarItemsList = ({ items, getComponent = getDesktopComponent, ...props }: ToolbarItemsListProps) =>
  items.map((item) => {
    const View = getComponent(item) ?? EmptyTool;
    return <View key={item.uid} {...props} item={item} />;
  });

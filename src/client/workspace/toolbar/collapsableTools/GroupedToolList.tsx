import { chunk } from 'es-toolkit';
import type { ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import type { ColumnToolProps } from './collapsableToolsUtils.ts';
import './GroupedToolList.scss';

type GroupedToolListProps = Omit<ColumnToolProps, 'toolName'> & {
  tools: readonly string[];
  groupSize?: number;
  className?: string;
  children?: ReactNode;
};

function ColumnTool(props: ColumnToolProps) {
  const { component: View, item } = { ...props.toolsConfig.default, ...props.toolsConfig[props.toolName] };
  return View && item && <View {...props} item={item} />;
}

export const GroupedToolList = ({ tools, groupSize = 4, className, children, ...props }: GroupedToolListProps) => (
  <div className={classNames('GroupedToolList', className)}>
    {chunk(tools, groupSize).map((group) => (
      <div key={group[0]} className="toolGroup">
        {group.map((toolName) => (
          <ColumnTool key={toolName} {...props} toolName={toolName} />
        ))}
      </div>
    ))}
    {children}
  </div>
);

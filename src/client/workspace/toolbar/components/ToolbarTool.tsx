import { classNames } from '#client/utils/classNames.ts';
import { Tool, type ToolProps } from './Tool.tsx';

export const ToolbarTool = ({ isOpen, className, ...props }: ToolProps & { isOpen?: boolean }) => (
  <Tool {...props} className={classNames('ToolbarTool', className, { open: isOpen })} />
);

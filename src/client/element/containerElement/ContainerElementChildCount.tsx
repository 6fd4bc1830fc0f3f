import { type ReactNode, useEffect } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { workspaceInitialisationMonitoringSingleton } from '../../workspace/initialisation/workspaceInitialisationMonitoringSingleton.ts';
import { type ChildrenTypes, getChildrenDescription } from './containerElementUtil.ts';
import './ContainerElementChildCount.scss';

type ChildCountProps = {
  childrenTypes: ChildrenTypes | undefined;
  /** Whether the text is seen. Until then it only keeps its room. */
  show: boolean;
  isBoard?: boolean;
  isBoardDuplicating?: boolean;
  children?: ReactNode;
};

export function ContainerElementChildCount(props: ChildCountProps) {
  const { childrenTypes, show, isBoard, isBoardDuplicating, children } = props;

  useEffect(() => {
    if (show && isBoard) workspaceInitialisationMonitoringSingleton.setBoardCountsInitialised();
  }, [show, isBoard]);

  return (
    <div className="ContainerElementChildCount ElementContentsTag">
      <span className={classNames('text', { show })}>{getChildrenDescription(childrenTypes, isBoardDuplicating)}</span>
      {children}
    </div>
  );
}

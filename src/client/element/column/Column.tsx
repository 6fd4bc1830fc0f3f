import { type ReactNode, type Ref, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { ContainerElementChildCount } from '../containerElement/ContainerElementChildCount.tsx';
import { makeContainerElementChildrenTypesSelector } from '../containerElement/containerElementSelector.ts';
import { getDuplicateLoading } from '../duplicate/elementDuplicateSelector.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementEvents, ElementViewProps } from '../elementViewTypes.ts';
import type { ElementClassProps } from '../utils/elementUtil.ts';
import './Column.scss';

function ColumnChildCount({ elementId, element }: Pick<ElementViewProps, 'elementId' | 'element'>) {
  const [getChildrenTypes] = useState(makeContainerElementChildrenTypesSelector);
  const count = useAppSelector(
    (state) => ({
      childrenTypes: getChildrenTypes(state, { element }),
      isBoardDuplicating: Boolean(getDuplicateLoading(state, { elementId })),
    }),
    shallowEqual,
  );
  return <ContainerElementChildCount {...count} show />;
}

type ColumnProps = ElementViewProps &
  ElementClassProps & {
    ref?: Ref<HTMLDivElement>;
    /** The events of the element. A read-only view has none. */
    elementEvents?: ElementEvents;
    /** Whether something is being dragged, anywhere. */
    awaitsDrop?: boolean;
    titleElement: ReactNode;
    /** The controls at the end of the header. */
    controlsElement?: ReactNode;
    /** The list, drawn only while the column is expanded. */
    listElement: ReactNode;
    children?: ReactNode;
  };

export function Column(props: ColumnProps) {
  const { ref, awaitsDrop, titleElement, controlsElement, listElement, children, ...sheetProps } = props;
  const isCollapsed = getCollapsed(props.element);
  const baseClass = classNames('Column', { collapsed: isCollapsed, 'awaits-drop': awaitsDrop });

  return (
    <div ref={ref} className="ColumnFrame">
      <ElementSheet {...sheetProps} baseClass={baseClass}>
        <div className="column-header">
          <div className="column-title">{titleElement}</div>
          <ColumnChildCount elementId={props.elementId} element={props.element} />
          {controlsElement}
        </div>
        {!isCollapsed && <div className="column-list">{listElement}</div>}
        {children}
      </ElementSheet>
    </div>
  );
}

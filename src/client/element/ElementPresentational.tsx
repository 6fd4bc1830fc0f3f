import { type PropsWithChildren, type Ref, useRef } from 'react';
import { getPresentationalComponent } from '#common/elements/elementRegistry.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { useMeasureElement } from '../components/measurementsStore/useMeasureElement.ts';
import { classNames } from '../utils/classNames.ts';
import { getTransformOrigin } from '../utils/cssUtil.ts';
import type { ElementViewProps } from './elementViewTypes.ts';
import { MissingElementView } from './MissingElementView.tsx';
import './Element.scss';

/** The children lie over the type's view. */
type ElementPresentationalProps = PropsWithChildren<ElementViewProps> & {
  isDragging?: boolean;
  /** The point by which the element is held, in pixels from its corner. */
  dragOrigin?: Point;
  measureElementRef?: Ref<HTMLDivElement>;
};

export function ElementPresentational(props: ElementPresentationalProps) {
  const { isDragging, dragOrigin, measureElementRef, children, ...viewProps } = props;
  const View = getPresentationalComponent(getElementType(props.element)) ?? MissingElementView;

  return (
    <div
      ref={measureElementRef}
      className={classNames('Element', { dragging: isDragging })}
      style={getTransformOrigin(dragOrigin) ?? undefined}
    >
      <View {...viewProps} />
      {children}
    </div>
  );
}

export function ElementPreviewPresentational(props: PropsWithChildren<ElementViewProps>) {
  const nodeRef = useRef<HTMLDivElement>(null);
  useMeasureElement(nodeRef, props);
  return <ElementPresentational {...props} measureElementRef={nodeRef} />;
}

import { useMemo } from 'react';
import { getContainerComponent, getPresentationalComponent } from '#common/elements/elementRegistry.ts';
import { getElementType, getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { MissingElementView } from '../MissingElementView.tsx';
import { getOriginalElement } from './cloneSelector.ts';
import { MissingClonedElement } from './MissingClonedElement.tsx';
import { getRenderedCloneElement } from './renderedClone.ts';

/** Draws a clone with the view of its original's type, interactive or read-only. */
export function Clone(props: ElementViewProps | ElementContainerProps) {
  const { element } = props;
  const original = useAppSelector((state) => getOriginalElement(state, element));
  const rendered = useMemo(() => getRenderedCloneElement(element, original), [element, original]);

  if (!original) return <MissingClonedElement key={getLinkTo(element)} {...props} />;
  if (isClone(original)) throw new Error('Cannot clone a clone');

  if ('elementEvents' in props) {
    const Container = getContainerComponent(getElementType(original)) ?? MissingElementView;
    return <Container {...props} element={rendered} />;
  }
  const Presentational = getPresentationalComponent(getElementType(original)) ?? MissingElementView;
  return <Presentational {...props} element={rendered} />;
}

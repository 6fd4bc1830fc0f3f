import { memo, useLayoutEffect, useRef } from 'react';
import { Element } from '../element/Element.tsx';
import {
  type PlaceholderOptions,
  useElementPlaceholder,
} from '../element/elementPlaceholder/useElementPlaceholder.tsx';
import type { ElementPlacementProps } from '../element/elementViewTypes.ts';
import type { ListElementManager } from './dnd/listElementManager.ts';
import type { ListElementProps } from './listTypes.ts';

type ChildProps = ElementPlacementProps & ListElementProps;
type LiveChildProps = ChildProps & PlaceholderOptions & Pick<ListElementManager, 'registerListElement'>;

export const ListElement = memo(function ListElement(props: LiveChildProps) {
  const {
    registerListElement,
    placeholders,
    startsVisible,
    isInHand,
    ElementComponent = Element,
    ...placement
  } = props;
  const { elementId } = props;
  const rowRef = useRef<HTMLDivElement>(null);
  const placeholder = useElementPlaceholder(rowRef, props);
  const isDrawn = !placeholder;

  // The row is registered anew when the child and its placeholder change places, since their heights may differ.
  useLayoutEffect(() => {
    const row = rowRef.current;
    return row
      ? registerListElement({ id: elementId, getRange: () => row.offsetTop + row.offsetHeight / 2 })
      : undefined;
  }, [registerListElement, elementId, isDrawn]);

  return (
    <div ref={rowRef} className="ListElement" data-list-element-id={elementId}>
      {placeholder ?? <ElementComponent {...placement} allowElementPlaceholder={Boolean(placeholders)} />}
    </div>
  );
});

export const ListElementPresentational = memo(function ListElementPresentational(props: ChildProps) {
  const { ElementComponent = Element, ...placement } = props;
  return (
    <div className="ListElement">
      <ElementComponent {...placement} isPresentational />
    </div>
  );
});

import { ListContainer } from './ListContainer.tsx';
import { ListElementPresentational } from './ListElement.tsx';
import type { ListProps } from './listTypes.ts';
import './List.scss';

function ListPresentational(props: ListProps) {
  const { childElementIds, currentBoardId, inListClass, listElementProps } = props;
  const shared = { ...listElementProps, currentBoardId, inList: inListClass };

  return (
    <div className="ListPresentationContainer">
      <div ref={props.listContainerRef} className="List">
        {props.listStartChild}
        {childElementIds.map((id) => (
          <ListElementPresentational key={id} {...shared} elementId={id} />
        ))}
      </div>
    </div>
  );
}

/** Elements that share a parent, one below the other. */
export const List = (props: ListProps) =>
  props.isPresentational ? <ListPresentational {...props} /> : <ListContainer {...props} />;

/** A list that takes no room, and no drop, until it has a child. */
export const LazyList = ({ childElementIds, ...props }: Omit<ListProps, 'childElementIds'> & LazyIds) =>
  childElementIds?.length ? <List {...props} childElementIds={childElementIds} /> : null;

type LazyIds = Partial<Pick<ListProps, 'childElementIds'>>;

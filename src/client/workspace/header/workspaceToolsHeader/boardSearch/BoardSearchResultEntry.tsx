import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { BoardSearchResult } from '#common/api/searchApi.ts';
import { splitExcerpt } from '#common/boards/search/prepareBoardSearchInnerHits.ts';
import { convertElementCountMapForRender } from '#common/elements/elementCountsUtils.ts';
import { getElementDisplayName } from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { describeElementCount } from '#common/elements/utils/describeElementCount.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { ListItemBoardIcon } from '../../../../components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { UserAvatarGroup } from '../../../../components/userAvatar/UserAvatarGroup.tsx';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import { getUsers } from '../../../../user/usersSelector.ts';
import { classNames } from '../../../../utils/classNames.ts';
import { getGridSize } from '../../../../utils/grid/gridSizeSelector.ts';
import {
  getBoardSearchResultEntryBreadcrumbs,
  getBoardSearchResultInnerHitIconName,
} from './boardSearchResultEntryUtils.ts';

const FIRST_HITS = 3;
const MAX_AVATARS = 5;

function getCountsText(elementCounts: BoardSearchResult['elementCounts']) {
  const counts = convertElementCountMapForRender(elementCounts) ?? {};
  return Object.values(ElementType)
    .flatMap((type) => (counts[type] && getElementDisplayName(type) ? describeElementCount(type, counts[type]) : []))
    .join(', ');
}

const Excerpt = ({ text }: { text: string }) =>
  splitExcerpt(text).map((stretch, index) => (index % 2 === 1 ? <mark key={index}>{stretch}</mark> : stretch));

function BoardSearchResultSharedUsersList({ userIds }: { userIds: string[] }) {
  const users = useAppSelector(getUsers);
  const known = userIds.flatMap((id) => users.get(id) ?? []);
  return (
    known.length > 1 && (
      <UserAvatarGroup
        className="BoardSearchResultSharedUsersList"
        users={known}
        size={AVATAR_SIZES.SMALL}
        limit={MAX_AVATARS}
      />
    )
  );
}

type InnerHitProps = { elementType: ElementType; onOpen: () => void; children: ReactNode };

/** The picture is marked while the pointer or the focus is on it. */
function InnerHit({ elementType, onOpen, children }: InnerHitProps) {
  const [isSelected, setIsSelected] = useState(false);
  const [select, release] = [() => setIsSelected(true), () => setIsSelected(false)];

  return (
    <button
      type="button"
      className="inner-hit"
      onClick={onOpen}
      onFocus={select}
      onBlur={release}
      onPointerEnter={select}
      onPointerLeave={release}
    >
      <Icon name={getBoardSearchResultInnerHitIconName(elementType, isSelected)} />
      <span>{children}</span>
    </button>
  );
}

type EntryProps = {
  result: BoardSearchResult;
  isFocused: boolean;
  /** The board in view. */
  isSelected: boolean;
  onFocus: () => void;
  onOpen: (elementId?: string) => void;
};

export function BoardSearchResultEntry({ result, isFocused, isSelected, onFocus, onOpen }: EntryProps) {
  const gridSize = useAppSelector(getGridSize);
  const ref = useRef<HTMLDivElement>(null);
  const [showsAll, setShowsAll] = useState(false);
  const title = result.innerHits.find(({ _id }) => _id === result._id)?.content[0] ?? getTitle(result.board) ?? '';
  const hits = result.innerHits.filter(({ _id }) => _id !== result._id);

  useEffect(() => {
    if (isFocused && !ref.current?.matches(':hover')) ref.current?.scrollIntoView({ block: 'nearest' });
  }, [isFocused]);

  return (
    <div
      ref={ref}
      className={classNames('BoardSearchResultEntry', { focused: isFocused, selected: isSelected })}
      onPointerMove={onFocus}
    >
      <button type="button" className="result-board" onClick={() => onOpen()}>
        <ListItemBoardIcon element={result.board} gridSize={gridSize} size={4} />
        <span className="area-main">
          <span className="search-result-path">{getBoardSearchResultEntryBreadcrumbs(result.ancestors)}</span>
          <span className="search-result-title">
            <Excerpt text={title} />
          </span>
          <span className="search-result-counts">{getCountsText(result.elementCounts)}</span>
        </span>
        <BoardSearchResultSharedUsersList userIds={result.userIds} />
      </button>
      {(showsAll ? hits : hits.slice(0, FIRST_HITS)).map(({ _id, elementType, content }) => (
        <InnerHit key={_id} elementType={elementType} onOpen={() => onOpen(_id)}>
          <Excerpt text={content.join(' ')} />
        </InnerHit>
      ))}
      {!showsAll && hits.length > FIRST_HITS && (
        <button type="button" className="inner-hit" onClick={() => setShowsAll(true)}>
          Show more
        </button>
      )}
    </div>
  );
}

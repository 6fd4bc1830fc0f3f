import { useState } from 'react';
import { RouteLink } from '#client/components/buttons/RouteLink.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { ListItemBoardIcon } from '#client/components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { UserAvatarGroup } from '#client/components/userAvatar/UserAvatarGroup.tsx';
import { fitAvatars } from '#client/components/userAvatar/userAvatarUtils.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getUsers } from '#client/user/usersSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import type { BoardSearchInnerHit, BoardSearchResult } from '#common/api/searchApi.ts';
import { splitExcerpt } from '#common/boards/search/prepareBoardSearchInnerHits.ts';
import { convertElementCountMapForRender } from '#common/elements/elementCountsUtils.ts';
import { getElementDisplayName } from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { describeElementCount } from '#common/elements/utils/describeElementCount.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { useBoardResultLink } from './boardResultLink.ts';
import { getResultRowId } from './boardSearchListItems.ts';
import {
  getBoardSearchResultEntryBreadcrumbs,
  getBoardSearchResultInnerHitIconName,
  getHitsOnBoard,
  getShownIds,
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
        className="BoardSearchResultSharedUsersList BoardEditorAvatars spread-right pointer-ready"
        users={known}
        size={AVATAR_SIZES.SMALL}
        {...fitAvatars(known.length, MAX_AVATARS)}
      />
    )
  );
}

type InnerHitProps = { boardId: string; phrase: string; hit: BoardSearchInnerHit; onOpen?: () => void };

/** The picture is marked while the pointer or the focus is on it. */
function InnerHit({ boardId, phrase, hit, onOpen }: InnerHitProps) {
  const link = useBoardResultLink(boardId, phrase, [hit._id]);
  const [isSelected, setIsSelected] = useState(false);
  const [select, release] = [() => setIsSelected(true), () => setIsSelected(false)];

  return (
    <RouteLink
      {...link}
      className="inner-hit"
      onClick={onOpen}
      onFocus={select}
      onBlur={release}
      onPointerEnter={select}
      onPointerLeave={release}
    >
      <Icon name={getBoardSearchResultInnerHitIconName(hit.elementType, isSelected)} />
      <span>
        <Excerpt text={hit.content.join(' ')} />
      </span>
    </RouteLink>
  );
}

type EntryProps = {
  result: BoardSearchResult;
  phrase: string;
  isFocused: boolean;
  /** The board in view. */
  isSelected: boolean;
  onFocus: () => void;
  onOpen?: () => void;
};

export function BoardSearchResultEntry({ result, phrase, isFocused, isSelected, onFocus, onOpen }: EntryProps) {
  const link = useBoardResultLink(result._id, phrase, getShownIds(result));
  const gridSize = useAppSelector(getGridSize);
  const [showsAll, setShowsAll] = useState(false);
  const title = result.innerHits.find(({ _id }) => _id === result._id)?.content[0] ?? getTitle(result.board) ?? '';
  const hits = getHitsOnBoard(result);

  return (
    <div
      className={classNames('BoardSearchResultEntry', { focused: isFocused, selected: isSelected })}
      onPointerMove={onFocus}
    >
      <RouteLink {...link} id={getResultRowId(result._id)} className="result-board" onClick={onOpen}>
        <ListItemBoardIcon element={result.board} gridSize={gridSize} size={4} />
        <span className="area-main">
          <span className="search-result-path">{getBoardSearchResultEntryBreadcrumbs(result.ancestors)}</span>
          <span className="search-result-title">
            <Excerpt text={title} />
          </span>
          <span className="search-result-counts">{getCountsText(result.elementCounts)}</span>
        </span>
        <BoardSearchResultSharedUsersList userIds={result.userIds} />
      </RouteLink>
      {(showsAll ? hits : hits.slice(0, FIRST_HITS)).map((hit) => (
        <InnerHit key={hit._id} boardId={result._id} phrase={phrase} hit={hit} onOpen={onOpen} />
      ))}
      {!showsAll && hits.length > FIRST_HITS && (
        <button type="button" className="inner-hit" onClick={() => setShowsAll(true)}>
          Show more
        </button>
      )}
    </div>
  );
}

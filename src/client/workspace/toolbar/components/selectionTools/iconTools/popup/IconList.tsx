import type { List } from 'immutable';
import { withAnalytics } from '#client/analytics/analyticsGateway.ts';
import { Button } from '#client/components/buttons/Button.tsx';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { ElementIcon } from '#client/components/elementIcon/ElementIcon.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { getIsIconActive } from './iconListUtils.ts';
import { updateElementsIcon } from './iconsPopupActions.ts';

type IconListProps = {
  /** Not given while the search runs. */
  iconList?: readonly BoardIcon[];
  popupQuery?: string;
  selectedElements: List<ImQVElement>;
  setModeDefault?: () => void;
};

export function IconList({ iconList, popupQuery, selectedElements, setModeDefault }: IconListProps) {
  const dispatch = useAppDispatch();
  const showsIcons = !selectedElements.some((element) => Boolean(getImage(element)));

  function choose(icon: BoardIcon) {
    dispatch(updateElementsIcon(icon, selectedElements));
    const boardId = getElementId(selectedElements.first());
    withAnalytics(({ events }) =>
      events.boardIconSet({ boardId, icon, searchQuery: popupQuery, setMode: 'user_action' }),
    );
  }

  if (!iconList) {
    return (
      <div className="iconlist-message iconlist-loading">
        <Spinner />
      </div>
    );
  }

  if (iconList.length === 0) {
    return (
      <div className="iconlist-message no-results">
        <p>No icons found for "{popupQuery}".</p>
        {setModeDefault && <LinkButton onClick={setModeDefault}>See recommended icons</LinkButton>}
      </div>
    );
  }

  return (
    <div className="IconList">
      {iconList.map((icon) => {
        const isActive = showsIcons && getIsIconActive(selectedElements, icon);
        return (
          <Button
            key={icon.id}
            className={classNames('IconButton', { active: isActive })}
            title={icon.name}
            aria-label={icon.name ?? icon.string}
            aria-pressed={isActive}
            onClick={() => choose(icon)}
          >
            <ElementIcon icon={icon} />
          </Button>
        );
      })}
    </div>
  );
}

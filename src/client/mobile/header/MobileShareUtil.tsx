import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { currentBoardEditorsAvatarInfoSelector } from '../../workspace/header/currentBoardHeader/shareUtil/boardAvatarsSelector.ts';
import { HeaderShareAvatars } from '../../workspace/header/currentBoardHeader/shareUtil/HeaderShareAvatars.tsx';
import { getPublishingBoard } from '../../workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { openSheet } from '../structural/sheet/sheetActions.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';

const AVATAR_LIMIT = 3;

export function MobileShareUtil() {
  const dispatch = useAppDispatch();
  const isPublished = useAppSelector((state) => Boolean(getPublishingBoard(state)));
  const isShared = useAppSelector((state) => currentBoardEditorsAvatarInfoSelector(state).length > 0);
  const isPrivate = !isPublished && !isShared;

  return (
    <Button
      className={classNames('MobileShareUtil', { HeaderShareButton: isPrivate })}
      aria-label="Share"
      onClick={() => dispatch(openSheet(SheetType.Sharing))}
    >
      {isPublished && <Icon name="header-published-link" />}
      {isShared && !isPublished && <HeaderShareAvatars userAvatarLimit={AVATAR_LIMIT} />}
      {isPrivate && <Icon name="share" />}
    </Button>
  );
}

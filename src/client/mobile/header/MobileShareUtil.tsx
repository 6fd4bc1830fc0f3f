import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { currentBoardEditorsAvatarInfoSelector } from '../../workspace/header/currentBoardHeader/shareUtil/boardAvatarsSelector.ts';
import { HeaderShareAvatars } from '../../workspace/header/currentBoardHeader/shareUtil/HeaderShareAvatars.tsx';
import { getPublishingBoard } from '../../workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { openSheet } from '../structural/sheet/sheetActions.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';

const AVATAR_LIMIT = 3;

function ShareStatus() {
  const isPublished = useAppSelector((state) => Boolean(getPublishingBoard(state)));
  const isShared = useAppSelector((state) => currentBoardEditorsAvatarInfoSelector(state).length > 0);
  if (isPublished) return <Icon name="header-published-link" />;
  return isShared ? <HeaderShareAvatars userAvatarLimit={AVATAR_LIMIT} /> : <Icon name="share" />;
}

export function MobileShareUtil() {
  const dispatch = useAppDispatch();
  return (
    <Button className="MobileShareUtil" aria-label="Share" onClick={() => dispatch(openSheet(SheetType.Sharing))}>
      <ShareStatus />
    </Button>
  );
}

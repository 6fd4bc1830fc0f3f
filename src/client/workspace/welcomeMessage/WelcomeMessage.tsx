import {
  getTitle,
  getWelcomeMessage,
  getWelcomeMessageModifierId,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { Modal } from '../../components/modal/Modal.tsx';
import { UserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useFetchUsersOnMount } from '../../user/fetchUsers/useFetchUsersOnMount.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import './WelcomeMessage.scss';

function WelcomeMessageModifier({ userId }: { userId?: string }) {
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, { userId }));
  useFetchUsersOnMount(userId && !user ? [userId] : []);
  if (!user) return null;

  return (
    <div className="WelcomeMessageModifier">
      <UserAvatar user={user} size={24} />
      <span className="name">{getDisplayName(user)}</span>
    </div>
  );
}

export function WelcomeMessage({ boardId, onContinue }: { boardId: string; onContinue: () => void }) {
  const board = useAppSelector((state) => getElementByIdSelector(state, { elementId: boardId }));

  return (
    <Modal className="WorkspaceWelcomeMessageModal" overlay opensByItself>
      <h1 className="board-title">{getTitle(board)}</h1>
      <p className="welcome-message">{getWelcomeMessage(board)}</p>
      <footer>
        <WelcomeMessageModifier userId={getWelcomeMessageModifierId(board) ?? undefined} />
        <StyledButton className="primary" onClickFn={onContinue}>
          Continue
        </StyledButton>
      </footer>
    </Modal>
  );
}

import { getFullName } from '#common/users/utils/userPropertyUtils.ts';
import type { ButtonProps } from '../../components/buttons/Button.tsx';
import { PillButton } from '../../components/buttons/PillButton.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getUsersByEmail } from '../../user/usersSelector.ts';
import { classNames } from '../../utils/classNames.ts';

export const RecipientPillButton = ({
  text,
  canClose,
  className,
  ...props
}: ButtonProps & { text: string; canClose?: boolean }) => (
  <PillButton {...props} className={classNames('RecipientPillButton', className)}>
    <span className="name">{text}</span>
    {canClose && <Icon name="close-x-small" />}
  </PillButton>
);

export const CollapsedRecipientsPillButton = ({ count, onClick }: { count: number; onClick: () => void }) =>
  count > 0 && (
    <RecipientPillButton
      className="CollapsedRecipientsPillButton"
      text={`${count} more recipients...`}
      onClick={onClick}
    />
  );

const getUserEmailDomain = (email: string) => `(${email.slice(email.lastIndexOf('@') + 1)})`;

export function UserTagInputTagButton({ email, onRemove }: { email: string; onRemove: () => void }) {
  const name = useAppSelector((state) => getFullName(getUsersByEmail(state)[email.toLowerCase()]));
  const text = name ? `${name} ${getUserEmailDomain(email)}` : email;
  return (
    <RecipientPillButton
      className="UserTagInputTagButton"
      text={text}
      title={`Remove ${email}`}
      canClose
      onClick={onRemove}
    />
  );
}

import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { classNames } from '../../utils/classNames.ts';
import { useAdminAction } from '../adminRequests.ts';
import { RequestStatus } from './AdminDashboardMessageBox.tsx';

type ActionButtonProps = {
  id?: string;
  title: string;
  action: () => Promise<unknown>;
  destructive?: boolean;
  doneMessage?: string;
};

export function ActionButton({ id, title, action, destructive, doneMessage }: ActionButtonProps) {
  const { busy, done, error, run } = useAdminAction();

  function handleClick() {
    if (!destructive || window.confirm(`Are you sure you want to ${title.toLowerCase()}?`)) void run(action);
  }

  return (
    <div id={id} className="action-button">
      <LinkButton className={classNames({ destructive })} disabled={busy} onClick={handleClick}>
        {title}
      </LinkButton>
      {done && doneMessage && <output className="success">{` \u2714\uFE0E ${doneMessage}`}</output>}
      <RequestStatus loading={busy} error={error} />
    </div>
  );
}

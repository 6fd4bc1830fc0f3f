import type { MouseEventHandler } from 'react';
import { Button } from '../components/buttons/Button.tsx';
import { setFocusSection } from '../focus/focusActions.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import { classNames } from '../utils/classNames.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';
import { type InboxListProps, InboxScrollableList } from './InboxScrollableList.tsx';
import './Inbox.scss';

type InboxHeaderProps = { count: number; onClose?: MouseEventHandler };

const InboxHeader = ({ count, onClose }: InboxHeaderProps) => (
  <div className="InboxHeader">
    <h2 className="inbox-title">Unsorted</h2>
    {count > 0 && <span className="inbox-count">{count}</span>}
    {onClose && (
      <div className="close-inbox">
        <Button onClick={onClose}>Close</Button>
      </div>
    )}
  </div>
);

export function Inbox({ onClose, ...listProps }: InboxListProps & Pick<InboxHeaderProps, 'onClose'>) {
  const dispatch = useAppDispatch();
  const count = listProps.inboxElementIds.length;
  const setFocusOnInbox = () => dispatch(setFocusSection(WORKSPACE_SECTIONS.INBOX));

  return (
    <aside
      id="Inbox"
      className={classNames('Inbox', { empty: count === 0 })}
      aria-label="Unsorted"
      onMouseDownCapture={setFocusOnInbox}
      onDropCapture={setFocusOnInbox}
      onContextMenuCapture={setFocusOnInbox}
    >
      <div className="inbox-header">
        <InboxHeader count={count} onClose={onClose} />
      </div>
      <InboxScrollableList {...listProps} />
    </aside>
  );
}

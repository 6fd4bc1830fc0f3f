import { Icon } from '#client/components/icons/Icon.tsx';
import { openInbox } from '#client/inbox/inboxActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { ToolbarTool } from '#client/workspace/toolbar/components/ToolbarTool.tsx';
import { useImageChooser } from './useImageChooser.tsx';

/** The pictures land in the board's inbox, which opens to show them. */
export function MobileImageTool({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const showInbox = () => dispatch(openInbox(currentBoardId));
  const { choose, input } = useImageChooser({ boardId: currentBoardId, onChosen: showInbox });

  return (
    <>
      <ToolbarTool className="MobileImageTool" name="Image" onClick={choose}>
        <Icon name="toolbar-camera" />
      </ToolbarTool>
      {input}
    </>
  );
}

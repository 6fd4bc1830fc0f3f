import type { ReactNode } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { getDisplayName } from '#client/user/userUtil.ts';
import { BoardEditorPermissionPopupActions } from './BoardEditorPermissionPopupActions.tsx';
import type { AccessRequest } from './boardEditorPermissionUtils.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';
import './MobileBoardEditorPermissionSheet.scss';

type Props = {
  editor: BoardEditorEntry;
  status: ReactNode;
  disabled: boolean;
  onChange: (request: AccessRequest) => void;
};

/** An editor's status, which opens the sheet that changes their access. */
export function MobileBoardEditorPermissionSheet({ editor, status, disabled, onChange }: Props) {
  const sheet = useSheet(SheetType.BoardEditorPermission, editor.userId);

  function change(request: AccessRequest) {
    sheet.dispatchCloseSheet();
    onChange(request);
  }

  return (
    <>
      <Button
        className="change-access tool-text"
        aria-label={`Change access of ${getDisplayName(editor.user)}`}
        disabled={disabled}
        onClick={sheet.dispatchOpenSheet}
      >
        {status}
        <Icon name="chevron-right" />
      </Button>
      <Sheet {...sheet} className="MobileBoardEditorsPermissionSheet">
        <SheetBackdrop />
        <SheetContainer label="Change access">
          <SheetContent className="BoardEditorPermissionPopup">
            <BoardEditorPermissionPopupActions
              editor={editor}
              onChange={change}
              closeSheet={sheet.dispatchCloseSheet}
            />
          </SheetContent>
        </SheetContainer>
      </Sheet>
    </>
  );
}

import type { MouseEvent, ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { holdFocusWithoutKeyboard } from '#client/utils/dom/touchScreenFocusUtils.ts';
import { useSheet } from './hooks/useSheet.ts';
import { Sheet } from './Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent } from './sheetParts.tsx';
import type { SheetType } from './sheetTypes.ts';
import './PopupSheet.scss';

export type PopupSheetOptions = {
  sheetId: SheetType;
  instanceId?: string;
  label: string;
  className?: string;
  /** A tap on a control that matches this selector closes the sheet, after it has done its work. */
  closingControls?: string;
  /** For a sheet that interrupts typing: the keyboard comes back only once the sheet is gone. */
  holdsFocus?: boolean;
};

type PopupSheetProps = PopupSheetOptions & {
  contentClassName?: string;
  onClosed: () => void;
  children: ReactNode;
};

/** The frame of a popup in the mobile layout. It is drawn while the popup is open, which `onClosed` is to end. */
export function PopupSheet(props: PopupSheetProps) {
  const { sheetId, instanceId, label, className, contentClassName, closingControls, holdsFocus, onClosed, children } =
    props;
  const sheet = useSheet(sheetId, instanceId);

  function handleClick({ target }: MouseEvent) {
    if (closingControls && target instanceof Element && target.closest(closingControls)) sheet.dispatchCloseSheet();
  }

  return (
    <Sheet
      {...sheet}
      className={classNames('PopupSheet', className)}
      openByDefault
      onCloseTransitionStart={holdsFocus ? holdFocusWithoutKeyboard : undefined}
      onCloseTransitionEnd={onClosed}
    >
      <SheetBackdrop clear />
      <SheetContainer label={label}>
        <SheetContent>
          {/* biome-ignore lint/a11y: hears the clicks of the buttons inside, from the keyboard too */}
          <div className={classNames('popup-sheet-content', contentClassName)} onClick={handleClick}>
            {children}
          </div>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}

import type { ModalProps } from '#client/components/modal/Modal.tsx';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetContent,
  SheetHeader,
  SheetPage,
} from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { returnToRoot } from '#client/routing/navigationActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';

/** The sign-in screens on a phone or tablet, where there is always a way back: to the splash, if nowhere else. */
export function AuthSheet({ className, close, children }: Pick<ModalProps, 'className' | 'close' | 'children'>) {
  const dispatch = useAppDispatch();
  const closeToRoot = () => dispatch(returnToRoot());

  return (
    <Sheet {...useSheet(SheetType.Auth)} openByDefault defaultSnapPoint={1} onCloseTransitionEnd={close ?? closeToRoot}>
      <SheetBackdrop />
      <SheetContainer className="AuthSheetContainer">
        <SheetHeader>
          <SheetCloseButton />
        </SheetHeader>
        <SheetContent>
          <SheetPage className={classNames('AuthSheetContents modal-content', className)}>{children}</SheetPage>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}

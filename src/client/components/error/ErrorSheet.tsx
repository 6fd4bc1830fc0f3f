import type { ReactNode } from 'react';
import { useSheet } from '../../mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../../mobile/structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetContent,
  SheetHeader,
  SheetPage,
} from '../../mobile/structural/sheet/sheetParts.tsx';
import type { SheetType } from '../../mobile/structural/sheet/sheetTypes.ts';
import { useWriting } from '../../utils/keyboard/useWriting.ts';
import { useBooleanRatchet } from '../../utils/react/useBooleanRatchet.ts';
import { Icon } from '../icons/Icon.tsx';
import '../modal/FullScreenErrorModal.scss';

type ErrorSheetProps = {
  sheetId: SheetType;
  className: string;
  contentClassName: string;
  close?: () => void;
  children: ReactNode;
};

/**
 * What `FullScreenErrorModal` is to the desktop layout. It is open for as long as it is drawn. A phone's keyboard leaves no
 * room for it, so it waits until the text is left.
 */
export function ErrorSheet({ sheetId, className, contentClassName, close, children }: ErrorSheetProps) {
  const sheet = useSheet(sheetId);
  const isDue = useBooleanRatchet(!useWriting());
  if (!isDue) return null;
  return (
    <Sheet {...sheet} className={className} openByDefault onCloseTransitionEnd={close}>
      <SheetBackdrop />
      <SheetContainer>
        <SheetHeader>
          <SheetCloseButton />
        </SheetHeader>
        <SheetContent>
          <SheetPage className={`${contentClassName} FullScreenErrorModal`}>
            <div className="logo">
              <Icon name="error-alert" />
            </div>
            {children}
          </SheetPage>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}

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
import { Icon } from '../icons/Icon.tsx';
import '../modal/FullScreenErrorModal.scss';

type ErrorSheetProps = {
  sheetId: SheetType;
  className: string;
  contentClassName: string;
  close?: () => void;
  children: ReactNode;
};

/** What `FullScreenErrorModal` is to the desktop layout. It is open for as long as it is drawn. */
export const ErrorSheet = ({ sheetId, className, contentClassName, close, children }: ErrorSheetProps) => (
  <Sheet {...useSheet(sheetId)} className={className} openByDefault onCloseTransitionEnd={close}>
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

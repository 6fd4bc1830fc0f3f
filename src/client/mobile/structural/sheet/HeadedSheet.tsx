import type { ReactNode } from 'react';
import type { SheetProps } from './hooks/useSheet.ts';
import { Sheet } from './Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetContent,
  SheetHeader,
  SheetHeading,
} from './sheetParts.tsx';

type HeadedSheetProps = SheetProps & {
  heading: ReactNode;
  contentId?: string;
  contentClassName?: string;
  /** The board behind stays in use. */
  withoutBackdrop?: boolean;
  children: ReactNode;
};

/** A sheet with a heading and a close button above its content. */
export const HeadedSheet = ({
  heading,
  contentId,
  contentClassName,
  withoutBackdrop,
  children,
  ...sheet
}: HeadedSheetProps) => (
  <Sheet {...sheet}>
    {!withoutBackdrop && <SheetBackdrop />}
    <SheetContainer>
      <SheetHeader>
        <SheetHeading>{heading}</SheetHeading>
        <SheetCloseButton />
      </SheetHeader>
      <SheetContent id={contentId} className={contentClassName}>
        {children}
      </SheetContent>
    </SheetContainer>
  </Sheet>
);

import type { ReactNode } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { ModalErrorBoundary } from '#client/components/modal/ModalErrorBoundary.tsx';
import { PageContent } from '#client/components/modal/PageContent.tsx';
import { useNamedByHeading } from '#client/components/modal/useNamedByHeading.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useSheetContext } from './SheetContext.ts';

type PartProps = { className?: string; children?: ReactNode };

/** Takes the taps beside the sheet, and closes it. A `clear` one leaves in view what the sheet acts on. */
export function SheetBackdrop({ clear }: { clear?: boolean }) {
  const { preventDismiss, dispatchCloseSheet } = useSheetContext();
  return (
    <div
      className={classNames('SheetBackdrop', { clear })}
      aria-hidden
      onClick={preventDismiss ? undefined : dispatchCloseSheet}
    />
  );
}

/** The panel itself. `label` names one without a heading. */
export function SheetContainer({ className, label, children }: PartProps & { label?: string }) {
  const { sheetRef, className: sheetClassName, preventDismiss } = useSheetContext();
  useNamedByHeading(sheetRef, label);

  return (
    <div
      ref={sheetRef}
      className={classNames('Sheet', sheetClassName, className)}
      role="dialog"
      aria-label={label}
      tabIndex={-1}
    >
      {!preventDismiss && <div className="sheet-handle" />}
      {children}
    </div>
  );
}

export const SheetHeader = ({ className, children }: PartProps) => (
  <header className={classNames('SheetHeader', className)}>{children}</header>
);

export const SheetHeading = ({ className, children }: PartProps) => (
  <h2 className={classNames('SheetHeading', className)}>{children}</h2>
);

export const SheetBackButton = ({ onClick }: { onClick: () => void }) => (
  <Button className="SheetBackButton" aria-label="Back" onClick={onClick}>
    <Icon name="mobile-header-back-chevron" />
  </Button>
);

export const SheetCloseButton = ({ children = 'Close' }: Pick<PartProps, 'children'>) => (
  <Button className="SheetCloseButton" onClick={useSheetContext().dispatchCloseSheet}>
    {children}
  </Button>
);

export const SheetContent = ({ id, className, children }: PartProps & { id?: string }) => (
  <div id={id} ref={useSheetContext().sheetContentRef} className={classNames('Content', className)} data-scrollable>
    <ModalErrorBoundary>{children}</ModalErrorBoundary>
  </div>
);

/** Sets the headings and paragraphs of a modal's content as the modal would. */
export const SheetPage = ({ className, children }: PartProps) => (
  <PageContent className={classNames('SheetPage', className)}>{children}</PageContent>
);

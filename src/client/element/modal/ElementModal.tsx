import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { getElementDisplayName, getModalSheetComponent } from '#common/elements/elementRegistry.ts';
import { getElementType, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard, isDocument } from '#common/elements/utils/elementTypeUtils.ts';
import { returnFocusToElement } from '../../canvas/keyboard/stepThroughElements.ts';
import type { ManagedModalProps } from '../../components/modal/ModalManager.tsx';
import { RouteModalRoot } from '../../components/modal/RouteModalRoot.tsx';
import { SheetType } from '../../mobile/structural/sheet/sheetTypes.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { TakesKeyboardContext } from '../../utils/keyboard/heldKeys.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { getModalDisplayElementComponent } from './elementModalDisplayComponentUtils.ts';
import { elementModalSelector } from './elementModalSelector.ts';
import { useElementModalElementFetcher } from './hooks/useElementModalElementFetcher.ts';
import { useElementModalElementIdSynchroniser } from './hooks/useElementModalElementIdSynchroniser.ts';
import { useElementModalSelectionSynchroniser } from './hooks/useElementModalSelectionSynchroniser.ts';
import './ElementModal.scss';

const ErrorSheet = lazyView(() => import('../../components/error/ErrorSheet.tsx'), 'ErrorSheet');

/** The view of an element's own address: the element by itself, over its board. */
export function ElementModal({
  params: { elementId = '' },
  close,
}: Pick<RouteViewProps, 'params'> & ManagedModalProps) {
  const modalProps = useAppSelector((state) => elementModalSelector(state, { elementId }), shallowEqual);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isWriting = useAppSelector((state) => getCurrentlyEditingId(state) === elementId);
  const dispatch = useAppDispatch();
  const closeCallbackRef = useRef<() => void>(null);
  const [outsideModalChildren, setOutsideModalChildren] = useState<ReactNode>();
  useElementModalElementIdSynchroniser(elementId);
  useElementModalSelectionSynchroniser(modalProps);
  useElementModalElementFetcher(elementId);

  // The modal goes a moment after it has been closed, when the address has changed.
  const returnFocus = useEffectEvent(() => dispatch(returnFocusToElement(elementId)));
  useEffect(() => (isMobile ? undefined : () => returnFocus()), [isMobile]);

  const display = getModalDisplayElementComponent(modalProps);
  if (!display) return null;
  const { DisplayElement, isError } = display;
  const { element } = modalProps;

  if (isMobile && isError) {
    return (
      <ErrorSheet
        sheetId={SheetType.RouteModal}
        className="ElementModalErrorSheet"
        contentClassName="sheet-content"
        close={close}
      >
        <DisplayElement {...modalProps} close={close} />
      </ErrorSheet>
    );
  }
  const ElementSheetView = isMobile && getModalSheetComponent(getElementType(element));
  if (ElementSheetView) return <ElementSheetView {...modalProps} close={close} />;

  function handleClose() {
    closeCallbackRef.current?.();
    close?.();
  }

  return (
    <RouteModalRoot
      className={classNames('ElementModal', getElementType(element)?.toLowerCase())}
      isError={isError}
      label={isError ? undefined : getTitle(element) || getElementDisplayName(getElementType(element))}
      close={handleClose}
      outsideModalChildren={outsideModalChildren}
      alignTop={isCard(element) || isDocument(element)}
      padding={false}
      styled={false}
      autoWidth
      hideClose
      noTransition
    >
      <div className="element-modal-contents">
        {/* Whoever has opened it by typing writes on while its view is on the way. */}
        <TakesKeyboardContext value={isWriting}>
          <DisplayElement
            {...modalProps}
            isModalView
            close={handleClose}
            closeCallbackRef={closeCallbackRef}
            setOutsideModalChildren={setOutsideModalChildren}
          />
        </TakesKeyboardContext>
      </div>
    </RouteModalRoot>
  );
}

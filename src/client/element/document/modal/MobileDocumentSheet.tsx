import { EditableTitle } from '#client/components/editableTitle/EditableTitle.tsx';
import { HeadedSheet } from '#client/mobile/structural/sheet/HeadedSheet.tsx';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { DOCUMENT_DEFAULT_TITLE } from '#common/documents/documentConstants.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { finishEditingElement } from '../../editing/currentlyEditingActions.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { HeldElementNotice } from '../../modal/HeldElementNotice.tsx';
import { deselectAllElements } from '../../selection/selectionActions.ts';
import { DocumentModalTiptapEditor } from './DocumentModalTiptapEditor.tsx';
import { TrashedDocumentNotice } from './TrashedDocumentNotice.tsx';
import { useTipTapDocumentEditingProps } from './useTipTapDocumentEditingProps.ts';
import './DocumentModal.scss';
import './MobileDocumentSheet.scss';

/** An empty document opens for writing; one with text for reading, until it is tapped. */
export function MobileDocumentSheet({
  element,
  elementId,
  gridSize,
  isEditable,
  isRemotelyActive,
  close,
}: ElementModalViewProps) {
  const dispatch = useAppDispatch();
  const { startCaret, isEditingText, isEditingTitle, editText, editTitle, goOnFromTitle } =
    useTipTapDocumentEditingProps(elementId);
  const textContent = getTextContent(element);

  function handleOpened() {
    if (isEditable && !isEditingTitle && !doesEditorJsonHaveText(textContent)) editText();
  }

  function handleClosing() {
    dispatch(finishEditingElement(elementId));
    dispatch(deselectAllElements());
  }

  return (
    <HeadedSheet
      {...useSheet(SheetType.Document)}
      className={classNames('MobileDocumentSheet', { 'read-only': !isEditable })}
      openByDefault
      defaultSnapPoint={1}
      showToolbar={isEditingText}
      onOpenTransitionEnd={handleOpened}
      onCloseTransitionStart={handleClosing}
      onCloseTransitionEnd={close}
      heading={
        <EditableTitle
          {...{ element, elementId, isEditable }}
          initialValue={DOCUMENT_DEFAULT_TITLE}
          isEditing={isEditingTitle}
          selectAllOnEdit
          onStartEditing={editTitle}
          // Return leads into the text, and a tap elsewhere puts the keyboard away.
          onStopEditing={({ keepSelection: wasEndedByKey }) =>
            wasEndedByKey ? goOnFromTitle() : dispatch(finishEditingElement(elementId))
          }
        />
      }
      contentId="document-modal-content-container"
      contentClassName="DocumentModal"
    >
      {isRemotelyActive && <HeldElementNotice elementId={elementId} name="document" />}
      <TrashedDocumentNotice elementId={elementId} />
      <DocumentModalTiptapEditor
        key={elementId}
        {...{ elementId, textContent, gridSize, isEditable, startCaret }}
        isEditing={isEditingText}
        startEditing={editText}
        opensForReading
      />
    </HeadedSheet>
  );
}

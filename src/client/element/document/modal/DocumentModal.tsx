import { EditableTitle } from '#client/components/editableTitle/EditableTitle.tsx';
import { ModalCloseButton } from '#client/components/modal/ModalCloseButton.tsx';
import { keepTyping } from '#client/user/userActivity/ElementUserTag.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { ExportPopupForDocumentModal } from '#client/workspace/export/ExportPopupForDocumentModal.tsx';
import { DOCUMENT_DEFAULT_TITLE } from '#common/documents/documentConstants.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { HeldElementNotice } from '../../modal/HeldElementNotice.tsx';
import { WordCount } from '../documentViews/WordCount.tsx';
import { DocumentModalSidebar } from './DocumentModalSidebar.tsx';
import { DocumentModalTiptapEditor } from './DocumentModalTiptapEditor.tsx';
import { TrashedDocumentNotice } from './TrashedDocumentNotice.tsx';
import { useTipTapDocumentEditingProps } from './useTipTapDocumentEditingProps.ts';
import './DocumentModal.scss';

export function DocumentModal({ element, elementId, gridSize, isPreview, close, ...props }: ElementModalViewProps) {
  const isEditable = props.isEditable && !isPreview;
  const isHeld = props.isRemotelyActive && !isPreview;
  const { startCaret, isEditingText, isEditingTitle, editText, editTitle, goOnFromTitle } =
    useTipTapDocumentEditingProps(elementId);
  const textContent = getTextContent(element);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps keys from the board
    <div
      className={classNames('DocumentModal DocumentModalTiptap', { preview: isPreview, 'read-only': !isEditable })}
      onKeyDown={isHeld ? keepTyping : undefined}
    >
      {!isPreview && (
        <header className="DocumentModalHeader">
          <WordCount className="header-left" textContent={textContent} />
          <EditableTitle
            className="header-center"
            {...{ element, elementId, isEditable }}
            initialValue={DOCUMENT_DEFAULT_TITLE}
            isEditing={isEditingTitle}
            selectAllOnEdit
            onStartEditing={editTitle}
            onStopEditing={goOnFromTitle}
          />
          <div className="header-right">
            <ExportPopupForDocumentModal elementId={elementId} />
            <ModalCloseButton close={close} />
          </div>
        </header>
      )}
      {isHeld && <HeldElementNotice elementId={elementId} name="document" />}
      {!isPreview && <TrashedDocumentNotice elementId={elementId} />}
      <div className="document-modal-body">
        {isEditable && (
          <DocumentModalSidebar textContent={textContent} isEditing={isEditingText} startEditing={editText} />
        )}
        <DocumentModalTiptapEditor
          key={elementId}
          {...{ elementId, textContent, gridSize, isEditable, startCaret }}
          isEditing={isEditingText}
          startEditing={editText}
          // The press ends the editing of the title, and the text is edited before its click comes.
          onPress={(point) => {
            if (isEditingTitle) startCaret.current = point;
          }}
        />
      </div>
    </div>
  );
}

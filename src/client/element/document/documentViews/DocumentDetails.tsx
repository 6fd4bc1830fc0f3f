import { DetailView } from '#client/components/displayMode/DetailView.tsx';
import { FileIcon } from '#client/components/fileIcon/FileIcon.tsx';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import type { DocumentViewProps } from '../documentViewTypes.ts';
import { DocumentEditableTitle } from './DocumentEditableTitle.tsx';
import { DocumentStatus } from './DocumentStatus.tsx';
import { WordCount } from './WordCount.tsx';

export const DocumentDetails = (props: DocumentViewProps) => (
  <DetailView
    iconElement={
      <>
        <FileIcon iconName="file-document" />
        <DocumentStatus element={props.element} />
      </>
    }
    titleElement={<DocumentEditableTitle {...props} />}
    secondaryElement={<WordCount textContent={getTextContent(props.element)} />}
  />
);

import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { DOCUMENT_DEFAULT_TITLE } from '#common/documents/documentConstants.ts';
import { ElementTitle } from '../../ElementTitle.tsx';
import type { DocumentViewProps } from '../documentViewTypes.ts';

export const DocumentEditableTitle = (props: DocumentViewProps) => (
  <ElementTitle
    {...props}
    initialValue={DOCUMENT_DEFAULT_TITLE}
    opensOnDoubleClick={!platformSingleton.features.isTouch}
  />
);

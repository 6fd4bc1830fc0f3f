import type { ReactNode } from 'react';
import { ELEMENT_DISPLAY_MODES } from '#common/elements/elementConstants.ts';
import { isDisplayMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { ElementSheet } from '../ElementSheet.tsx';
import { DocumentDetails } from './documentViews/DocumentDetails.tsx';
import { DocumentDetailViewEditor } from './documentViews/DocumentDetailViewEditor.tsx';
import { DocumentIconView } from './documentViews/DocumentIconView.tsx';
import type { DocumentViewProps } from './documentViewTypes.ts';
import './Document.scss';

export function Document({ children, ...props }: DocumentViewProps & { children?: ReactNode }) {
  const isCardView = isDisplayMode(ELEMENT_DISPLAY_MODES.DETAIL_VIEW, props.element);
  if (!isCardView && !props.inList) return <DocumentIconView {...props} />;

  // In a list an icon is shown as a row: the card without what stands above and below its details.
  return (
    <ElementSheet {...props} baseClass="Document">
      {isCardView && <DocumentDetailViewEditor textContent={getTextContent(props.element)} query={props.filterQuery} />}
      <DocumentDetails {...props} />
      {isCardView && <Caption {...props} padTop={false} />}
      {children}
    </ElementSheet>
  );
}

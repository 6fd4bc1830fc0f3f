import type { CSSProperties } from 'react';
import { IconView } from '#client/components/displayMode/IconView.tsx';
import { FileIcon } from '#client/components/fileIcon/FileIcon.tsx';
import { getPaperIconGridSize } from '#client/components/paperIcon/ElementPaperIcon.tsx';
import { PaperIcon } from '#client/components/paperIcon/PaperIcon.tsx';
import { getDomElementId } from '#client/utils/dom/domUtil.ts';
import { getIsLightIconViewColor } from '#common/colors/colorComparisonUtil.ts';
import { getColor, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { getColorCssValue } from '../../utils/elementColorStyleUtils.ts';
import { elementClassNames } from '../../utils/elementUtil.ts';
import type { DocumentViewProps } from '../documentViewTypes.ts';
import { DocumentEditableTitle } from './DocumentEditableTitle.tsx';
import { DocumentStatus } from './DocumentStatus.tsx';
import { WordCount } from './WordCount.tsx';

export function DocumentIconView(props: DocumentViewProps) {
  const { element, elementId, elementEvents } = props;
  const color = getColor(element);
  const paper = getColorCssValue(color);
  const iconTheme = getIsLightIconViewColor(color) ? 'light' : 'dark';
  const tint = { '--ws-document-icon-background-color': paper, '--ws-document-icon-fold-color': paper };

  return (
    <IconView
      id={elementEvents && getDomElementId(elementId)}
      className={elementClassNames('Document DocumentIconView document-content', props, {
        [`background-${iconTheme}`]: paper,
        'color-target': props.isSelected,
      })}
      style={paper ? (tint as CSSProperties) : undefined}
      {...elementEvents}
      iconElement={
        <>
          <PaperIcon gridSize={props.gridSize} {...getPaperIconGridSize({})} />
          <FileIcon iconName="file-document" iconStyle="large" iconTheme={paper ? iconTheme : undefined} />
          <DocumentStatus element={element} />
        </>
      }
      titleElement={<DocumentEditableTitle {...props} />}
      secondaryElement={<WordCount textContent={getTextContent(element)} />}
    />
  );
}

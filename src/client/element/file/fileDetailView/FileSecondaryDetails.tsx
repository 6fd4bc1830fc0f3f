import { useState } from 'react';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getDownloadName } from '#common/files/downloadName.ts';
import { getFileSizeForDisplay } from '#common/files/fileSizeUtils.ts';
import { DownloadButton } from '../../attachments/DownloadButton.tsx';
import { OpenLinkInElementModalButton } from '../../attachments/OpenLinkInElementModalButton.tsx';
import { getFileUrl, getShowDownloadOption } from '../fileElementUtils.ts';
import { fileSupportsModalView } from '../fileModalUtils.ts';
import type { FileDetailProps } from './FileDetailViewContent.tsx';

const DIVIDER = ' - ';

export function FileSecondaryDetails({
  element,
  elementId,
  fileData,
  isModalView,
}: Pick<FileDetailProps, 'element' | 'elementId' | 'fileData' | 'isModalView'>) {
  const [isDownloading, setIsDownloading] = useState(false);
  const url = useAppSelector((state) => getShowDownloadOption(state, elementId) && getFileUrl(element));

  return (
    <div className="FileSecondaryDetails">
      {url && (
        <DownloadButton
          url={url}
          filename={getDownloadName(element, url)}
          onDownloadStart={() => setIsDownloading(true)}
          onDownloadEnd={() => setIsDownloading(false)}
        >
          Download
        </DownloadButton>
      )}
      {!isDownloading && (
        <>
          {url && DIVIDER}
          {!isModalView && fileSupportsModalView(element) && (
            <>
              <OpenLinkInElementModalButton className="open-link" element={element}>
                Open
              </OpenLinkInElementModalButton>
              {DIVIDER}
            </>
          )}
          <span className="file-size">{getFileSizeForDisplay(fileData.size)}</span>
        </>
      )}
    </div>
  );
}

/*
 * Offers an address as a link that opens in a new tab and reports the click as a download, but
 * only outside the desktop app.
 */
import type { ReactNode } from 'react';
import { trackAttachmentDownload } from '../../element/attachments/attachmentsService.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getIsElectronSelector } from '../electron/electronSelector.ts';
import { toSafeHref } from './safeHref.ts';

type OpenLinkInBrowserProps = { url: string; divider?: ReactNode; className?: string; children?: ReactNode };

export function DownloadOpenLinkInBrowserButton({ url, divider, className, children }: OpenLinkInBrowserProps) {
  const isDesktop = useAppSelector(getIsElectronSelector);
  const href = toSafeHref(url);
  // An empty address, or one that toSafeHref rejects, renders nothing at all; the divider goes
  // too, so no stray separator is left beside a missing link.
  if (isDesktop || !href) return null;

  return (
    <>
      {divider}
      <a
        className={classNames('DownloadOpenLinkButton', className)}
        href={href}
        target="_blank"
        rel="noopener noreferrer"
        onClick={() => trackAttachmentDownload({ url })}
      >
        {children}
      </a>
    </>
  );
}

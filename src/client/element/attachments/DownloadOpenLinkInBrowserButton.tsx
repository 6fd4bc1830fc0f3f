import type { ReactNode } from 'react';
import { toSafeHref } from '../../components/buttons/safeHref.ts';
import { getIsElectronSelector } from '../../components/electron/electronSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { trackAttachmentDownload } from './attachmentsService.ts';

type OpenLinkInBrowserProps = { url: string; divider?: ReactNode; className?: string; children?: ReactNode };

export function DownloadOpenLinkInBrowserButton({ url, divider, className, children }: OpenLinkInBrowserProps) {
  const isDesktop = useAppSelector(getIsElectronSelector);
  const href = toSafeHref(url);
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

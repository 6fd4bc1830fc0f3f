import type { MouseEvent, ReactNode } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { fileSupportsModalView } from '../file/fileModalUtils.ts';

type OpenLinkInModalProps = { element: MaybeElement; divider?: ReactNode; className?: string; children?: ReactNode };

export function OpenLinkInElementModalButton({ element, divider, className, children }: OpenLinkInModalProps) {
  const dispatch = useAppDispatch();

  function handleClick(event: MouseEvent) {
    event.preventDefault();
    event.stopPropagation();
    const elementId = getElementId(element);
    if (elementId && fileSupportsModalView(element)) dispatch(navigateToElement({ elementId }));
  }

  return (
    <span>
      {divider}
      <LinkButton className={classNames('DownloadOpenLinkButton', className)} onClickFn={handleClick}>
        {children}
      </LinkButton>
    </span>
  );
}

import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './PageContent.scss';

type PageContentProps = { className?: string; styled?: boolean; children?: ReactNode };

export const PageContent = ({ className, styled = true, children }: PageContentProps) => (
  <div className={classNames('PageContent', className, { StyledPageContent: styled })}>{children}</div>
);

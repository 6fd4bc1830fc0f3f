import type { ReactNode } from 'react';
import { DefaultErrorRenderer } from '../error/DefaultErrorRenderer.tsx';
import { ErrorBoundary } from '../error/ErrorBoundary.tsx';

const ModalErrorRenderer = ({ error }: { error: unknown }) => (
  <DefaultErrorRenderer className="ModalErrorRenderer" heading="Something went wrong within this modal" error={error} />
);

export const ModalErrorBoundary = ({ children }: { children?: ReactNode }) => (
  <ErrorBoundary ErrorRenderer={ModalErrorRenderer}>{children}</ErrorBoundary>
);

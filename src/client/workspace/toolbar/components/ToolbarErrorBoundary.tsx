import type { ErrorInfo, ReactNode } from 'react';
import { DefaultErrorRenderer } from '#client/components/error/DefaultErrorRenderer.tsx';
import { ErrorBoundary } from '#client/components/error/ErrorBoundary.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { ToolbarPopupTool } from './ToolbarPopupTool.tsx';
import { ToolbarPopup } from './toolbarPopup/ToolbarPopup.tsx';
import './ToolbarErrorBoundary.scss';

type Region = { currentBoardId?: string };

const WARNING_SIGN = '\u26A0\uFE0F';

const getErrorMessage = (error: unknown) => `Error rendering toolbar: ${String(error)}`;

const getRollbarErrorDetails = (_error: unknown, info: ErrorInfo, { currentBoardId }: Region) => ({
  boardId: currentBoardId,
  stack: info.componentStack,
});

const ToolbarErrorRenderer = ({ error }: { error: unknown }) => (
  <div className="ToolbarErrorRenderer">
    <h3>Toolbar Error</h3>
    <ToolbarPopupTool
      toolName="More info"
      name="More info"
      popupId={PopupId.TOOLBAR_ERROR_INFO}
      icon={<div>{WARNING_SIGN}</div>}
    >
      <ToolbarPopup
        popupId={PopupId.TOOLBAR_ERROR_INFO}
        className="ToolbarErrorRendererPopupPanel"
        buttonSelector=".ToolbarErrorRenderer .Tool .icon"
      >
        <DefaultErrorRenderer error={error} heading="Something went wrong in the Toolbar" />
      </ToolbarPopup>
    </ToolbarPopupTool>
  </div>
);

export const ToolbarErrorBoundary = (props: Region & { children: ReactNode }) => (
  <ErrorBoundary<Region>
    {...props}
    ErrorRenderer={ToolbarErrorRenderer}
    getErrorMessage={getErrorMessage}
    getRollbarErrorDetails={getRollbarErrorDetails}
  />
);

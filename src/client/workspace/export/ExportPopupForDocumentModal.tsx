import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { LinearExportButtons } from './ElementExportPopupButton.tsx';
import { ExportPopupFrame } from './ExportUtil.tsx';

export const ExportPopupForDocumentModal = ({ elementId }: { elementId: string }) => (
  <ExportPopupFrame popupId={PopupId.EXPORT_DOCUMENT} closeSection="MODAL_HEADER" preventFocus>
    <div className="ExportPopup">
      <section>
        <h2>Export as...</h2>
        <LinearExportButtons elementId={elementId} />
      </section>
    </div>
  </ExportPopupFrame>
);

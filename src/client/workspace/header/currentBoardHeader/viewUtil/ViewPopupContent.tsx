import { ZoomPopupSection } from '../../../../canvas/zoom/ZoomPopupSection.tsx';
import { PresentationPopupSection } from '../../../presentation/PresentationPopupSection.tsx';

export const ViewPopupContent = () => (
  <>
    <ZoomPopupSection />
    <PresentationPopupSection />
  </>
);

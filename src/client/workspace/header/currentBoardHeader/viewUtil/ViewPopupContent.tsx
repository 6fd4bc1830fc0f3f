import { ZoomPopupSection } from '#client/canvas/zoom/ZoomPopupSection.tsx';
import { PresentationPopupSection } from '#client/workspace/presentation/PresentationPopupSection.tsx';

export const ViewPopupContent = () => (
  <>
    <ZoomPopupSection />
    <PresentationPopupSection />
  </>
);

import { Icon } from '#client/components/icons/Icon.tsx';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { hasOtherInstances } from '../../clone/cloneSelector.ts';

const MESSAGE = 'There are other copies of this document';

export const DocumentStatus = ({ element }: { element: ImQVElement }) =>
  hasOtherInstances(element) && (
    <TooltipSource
      className="document-clone-tooltip"
      tooltipText={
        <span className="document-clone-message">
          <Icon name="clone" />
          {MESSAGE}
        </span>
      }
      delay={300}
      distance={10}
      enabled
      triggerOnMouseEnter
    >
      <div className="DocumentStatus" role="img" aria-label={MESSAGE}>
        <Icon name="clone-outlined" />
      </div>
    </TooltipSource>
  );

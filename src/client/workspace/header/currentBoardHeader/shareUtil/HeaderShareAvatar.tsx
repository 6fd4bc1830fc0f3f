import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';

/** An icon among the avatars. */
export const HeaderShareAvatar = ({ icon, tooltipText }: { icon: IconName; tooltipText: string }) => (
  <TooltipSource enabled tooltipText={tooltipText} distance={10} delay={200} triggerOnMouseEnter>
    <div className={`HeaderShareAvatar ${icon}-container`} role="img" aria-label={tooltipText}>
      <Icon name={icon} />
    </div>
  </TooltipSource>
);

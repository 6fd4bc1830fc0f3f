import { RouteModalRootAuthenticated } from '#client/components/modal/RouteModalRootAuthenticated.tsx';
import { lazyView } from '#client/routing/lazyView.tsx';
import { MobileComponentSwitch } from '#client/structural/MobileComponentSwitch.tsx';
import type { UserChanges } from '#common/users/userModel.ts';
import { SegmentPicker } from './SegmentPicker.tsx';
import { SegmentPickerHeader } from './SegmentPickerHeader.tsx';
import { SegmentPickerLoading } from './SegmentPickerLoading.tsx';
import { useSegmentPickerDataFetching, useSegmentPickerEnding } from './useSegmentPicker.ts';
import './SegmentPicker.scss';

function SegmentPickerModal() {
  const { data, ...loading } = useSegmentPickerDataFetching();
  const { save, leave } = useSegmentPickerEnding();

  function finish(answers?: UserChanges) {
    save(answers);
    leave();
  }
  const skip = () => finish();

  return (
    <RouteModalRootAuthenticated
      className="SegmentPickerModal"
      modalName="segment-picker"
      label="Welcome"
      close={skip}
      hideClose
      opensByItself
    >
      {data ? (
        <SegmentPicker data={data} onSubmit={finish} onSkip={skip} />
      ) : (
        <>
          <SegmentPickerHeader stepNumber={1} onSkip={skip} />
          <SegmentPickerLoading {...loading} />
        </>
      )}
    </RouteModalRootAuthenticated>
  );
}

export const SegmentPickerModalRoot = MobileComponentSwitch(
  SegmentPickerModal,
  lazyView(() => import('./SegmentPickerSheet.tsx'), 'SegmentPickerSheet'),
);

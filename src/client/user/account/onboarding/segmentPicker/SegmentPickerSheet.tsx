import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent, SheetPage } from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { isCurrentUserAvailable } from '#client/user/currentUserSelector.ts';
import { useWriting } from '#client/utils/keyboard/useWriting.ts';
import { useBooleanRatchet } from '#client/utils/react/useBooleanRatchet.ts';
import type { UserChanges } from '#common/users/userModel.ts';
import { SegmentPicker } from './SegmentPicker.tsx';
import { SegmentPickerLoading } from './SegmentPickerLoading.tsx';
import { useSegmentPickerDataFetching, useSegmentPickerEnding } from './useSegmentPicker.ts';
import './SegmentPickerSheet.scss';

/** It opens by itself, and a phone's keyboard leaves no room for it, so it waits until the text is left. */
export function SegmentPickerSheet() {
  const sheet = useSheet(SheetType.SegmentPicker);
  const { data, ...loading } = useSegmentPickerDataFetching();
  const { save, leave } = useSegmentPickerEnding();
  const isDue = useBooleanRatchet(!useWriting());
  if (!useAppSelector(isCurrentUserAvailable) || !isDue) return null;

  function finish(answers?: UserChanges) {
    save(answers);
    sheet.dispatchCloseSheet();
  }

  return (
    <Sheet {...sheet} openByDefault preventDismiss defaultSnapPoint={1} onCloseTransitionEnd={leave}>
      <SheetBackdrop />
      <SheetContainer className="SegmentPickerSheet" label="Welcome">
        <SheetContent>
          <SheetPage>
            {data ? (
              <SegmentPicker data={data} companySizeTitleOverride="How big is your company?" onSubmit={finish} />
            ) : (
              <SegmentPickerLoading {...loading} />
            )}
            <StyledButton className="secondary skip-button" onClick={() => finish()}>
              Skip
            </StyledButton>
          </SheetPage>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}

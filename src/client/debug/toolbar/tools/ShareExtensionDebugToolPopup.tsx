/*
 * Runs the app's own action for shared text from a text box, so that it can be tried without
 * sharing from another app.
 */
import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { createCardElementForShareExtension } from '#client/nativeBridges/shareExtensionActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';

/** Hands a text over as another app of the phone would. */
export function ShareExtensionDebugToolPopup() {
  const dispatch = useAppDispatch();
  // Kept after sharing, so the same text can be sent repeatedly.
  const [text, setText] = useState('');

  return (
    <>
      <textarea aria-label="Text to share" value={text} onChange={({ target }) => setText(target.value)} />
      <StyledButton className="thin" onClick={() => dispatch(createCardElementForShareExtension(text))}>
        Share
      </StyledButton>
    </>
  );
}

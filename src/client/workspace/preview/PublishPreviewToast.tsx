import { useState } from 'react';
import { Toast } from '../../structural/toast/Toast.tsx';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';

export function PublishPreviewToast() {
  const [isDismissed, setIsDismissed] = useState(false);
  if (isDismissed) return null;

  return (
    <Toast className="PublishPreviewToast">
      This is a preview of what the board will look like when it's shared
      <ToastDismissButton onClick={() => setIsDismissed(true)} />
    </Toast>
  );
}

import { useState } from 'react';
import { Toast } from '#client/structural/toast/Toast.tsx';
import { randomString } from '#common/uid/randomString.ts';
import { DEBUG_TOOLS } from '../../debugConstants.ts';
import { DebugTool } from '../DebugTool.tsx';

/** Every click adds a toast, which stays until it is clicked. */
export function ToastDebugTool() {
  const [ids, setIds] = useState<string[]>([]);

  return (
    <>
      <DebugTool toolName={DEBUG_TOOLS.TOAST} label="Toast" onClick={() => setIds([...ids, randomString(5)])} />
      {ids.map((id) => (
        <Toast key={id} className="test" onClick={() => setIds(ids.filter((other) => other !== id))}>
          Some content in here #{id}
        </Toast>
      ))}
    </>
  );
}

import { useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Toast } from '#client/structural/toast/Toast.tsx';
import { randomString } from '#common/uid/randomString.ts';

/** Every click adds a toast, which stays until it is clicked. */
export function ToastDebugTool() {
  const [ids, setIds] = useState<string[]>([]);

  return (
    <>
      <Button className="DebugTool ToastDebugTool" onClick={() => setIds([...ids, randomString(4)])}>
        Toast
      </Button>
      {ids.map((id) => (
        <Toast key={id} className="test" onClick={() => setIds(ids.filter((other) => other !== id))}>
          Some content in here #{id}
        </Toast>
      ))}
    </>
  );
}

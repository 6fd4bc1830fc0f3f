import { useState } from 'react';
import { randomString } from '#common/uid/randomString.ts';
import { Button } from '../../../components/buttons/Button.tsx';
import { Toast } from '../../../structural/toast/Toast.tsx';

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

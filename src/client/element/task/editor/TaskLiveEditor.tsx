import { use, useState } from 'react';
import type { LiveTextProps } from '#client/components/documentEditor/elementTextTypes.ts';
import type { GetTextProps } from '#client/components/documentEditor/extensions/commonExtensions.ts';
import { LiveText } from '#client/components/documentEditor/live/LiveText.tsx';
import { useAppStore } from '#client/store/storeHooks.ts';
import { TaskIdContext } from './taskIdContext.ts';
import { getTaskTiptapExtensions } from './taskTiptapExtensions.ts';

export function TaskLiveEditor(props: LiveTextProps) {
  const store = useAppStore();
  const elementId = use(TaskIdContext);
  const [getExtensions] = useState(
    () => (getProps: GetTextProps) => getTaskTiptapExtensions(getProps, store, elementId),
  );
  return <LiveText {...props} getExtensions={getExtensions} />;
}

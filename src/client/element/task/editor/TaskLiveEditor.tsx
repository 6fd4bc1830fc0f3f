import { use, useState } from 'react';
import type { LiveTextProps } from '../../../components/documentEditor/elementTextTypes.ts';
import type { GetTextProps } from '../../../components/documentEditor/extensions/commonExtensions.ts';
import { LiveText } from '../../../components/documentEditor/live/LiveText.tsx';
import { useAppStore } from '../../../store/storeHooks.ts';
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

import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getFile } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { isDesktopApp } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';

export function fileSupportsModalView(element: MaybeElement) {
  const type = prop<string>('type', getFile(element));
  return !isDesktopApp(platformSingleton) && (type === FileType.TEXT || type === FileType.PDF);
}

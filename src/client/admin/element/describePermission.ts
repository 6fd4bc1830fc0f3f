import { permissionNameList } from '#common/permissions/permissionUtil.ts';

export function describePermission(value: number) {
  const initials = permissionNameList(value).map((name) => name[0]);
  return `${value < 0 ? '\u26D4\uFE0F' : initials.join('')} (${value})`;
}

import { SECOND } from '#common/utils/timeUtil.ts';

export const DEFAULT_SAVE_TIMEOUT = 5 * SECOND;

export const DEFAULT_INDENTATION = '    ';

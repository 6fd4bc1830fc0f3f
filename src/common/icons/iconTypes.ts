import type { BoardIconType } from './iconConstants.ts';

/** What stands for a board: a drawn picture or a few letters. It is element content, so any editor may have written it. */
export type BoardIcon = {
  type?: BoardIconType;
  id?: string | number;
  name?: string;
  /** The picture's markup, in Base64. */
  svg?: string;
  png?: string;
  string?: string;
  /** True while a picture is being looked for. */
  fetching?: boolean;
};

export type IconSearchAnswer = { icons: BoardIcon[] };

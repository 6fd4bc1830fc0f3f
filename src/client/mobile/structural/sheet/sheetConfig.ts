import type { SheetConfig, SheetType } from './sheetTypes.ts';

const STAYS_OPEN = { stayActiveOnLocationChange: true };
const HAS_ADDRESS = { hasAddress: true };
const ACTS_ON_ELEMENT = { scrollToElementOnOpen: true };

export const sheetConfig: Partial<Record<SheetType, SheetConfig>> = {
  Inbox: { containsElementEditor: true },
  Document: { containsElementEditor: true, ...STAYS_OPEN, ...HAS_ADDRESS },
  Sharing: STAYS_OPEN,
  AccountSettings: { ...STAYS_OPEN, ...HAS_ADDRESS },
  SearchTool: STAYS_OPEN,
  Auth: { ...STAYS_OPEN, ...HAS_ADDRESS },
  SegmentPicker: { ...STAYS_OPEN, ...HAS_ADDRESS },
  EmailVerificationSuccess: HAS_ADDRESS,
  RouteModal: HAS_ADDRESS,
  // The error sheet goes with its notice, which outlasts the correction of a board's address.
  Error: STAYS_OPEN,
  ContextMenuTool: ACTS_ON_ELEMENT,
  ColorTool: ACTS_ON_ELEMENT,
  IconTool: ACTS_ON_ELEMENT,
  ReactionTool: ACTS_ON_ELEMENT,
  DueDateTool: ACTS_ON_ELEMENT,
};

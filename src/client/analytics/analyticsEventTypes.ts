import type { Attributes } from './pageClients.ts';

/** Every event there is. A type and not a table, so that the list adds nothing to the page. */
export type AnalyticsEventType =
  | 'AI result generated'
  | 'App multi refresh'
  | 'Attached comment thread'
  | 'Attached line'
  | 'Checklist'
  | 'Clicked AI prompt shortcut'
  | 'Clicked on share util'
  | 'Clicked redo button'
  | 'Clicked undo button'
  | 'Collapsed comment thread'
  | 'Converted board into custom template'
  | 'Created element'
  | 'Dragged to-do item'
  | 'Edited element'
  | 'Enabled public edit link'
  | 'Enabled secret link'
  | 'Entered presentation mode'
  | 'Exported document'
  | 'Finished onboarding tutorial'
  | 'Guest arrived at public board'
  | 'Installed PWA'
  | 'Moved and edited element'
  | 'Moved elements'
  | 'Opened board'
  | 'Presentation mode hide comments enabled'
  | 'Presentation mode prevent editing enabled'
  | 'Received email verification warning'
  | 'Registered'
  | 'Selected AI history entry'
  | 'Set board background'
  | 'Set board icon'
  | 'Set preference'
  | 'Shared a board with someone'
  | 'Started onboarding tutorial'
  | 'Submitted AI prompt'
  | 'Switched theme'
  | 'Text style toggle'
  | 'Toggled notifications'
  | 'Used clear onboarding route'
  | 'User arrived at public board'
  | 'Viewed AI history'
  | 'Viewed all element explanation tooltips'
  | 'Viewed template picker category'
  | 'Zoom changed'
  | 'Zoom to fit';

export type AnalyticsFeature =
  | 'ATTACHED_COMMENT_THREAD'
  | 'ATTACHED_LINE'
  | 'BOARD_BACKGROUND'
  | 'CHECKLIST'
  | 'CLIENT_LOCAL_CACHE'
  | 'CLONE'
  | 'TRANSPARENT'
  | 'COLLAPSED_COMMENT_THREAD'
  | 'EDITABLE_LINK'
  | 'EXPORTED_DOCUMENT'
  | 'INVITED_USER'
  | 'SECRET_LINK'
  | 'TEMPLATE_CUSTOM'
  | 'ZOOM'
  | 'ZOOM_TO_FIT';

export type UserProperties = {
  APPLICATION_PLATFORM?: string;
  EXPERIMENTS?: string[];
  /** The features that the user has tried. */
  FEATURE?: Partial<Record<AnalyticsFeature, true>>;
  LANGUAGE_PREFERENCE?: string;
  CURRENCY_PREFERENCE?: string;
  THEME?: string | null;
};

export type AnalyticsEventRequest = {
  eventType: AnalyticsEventType;
  /** Kinds and counts, never what people wrote on a board. */
  eventProperties?: Attributes;
  userProperties?: UserProperties;
};

import type { ContentKey } from './elementModel.ts';

type FieldRules = {
  /**
   * People's work, which nobody else's undo or deletion may take from them unseen: its reader in `expectedElement.ts` finds
   * it. Refused words are offered to their author. In rich text, edits merge.
   */
  holds?: 'RICH_TEXT' | 'WORDS' | 'WORK';
  /** What the field only shows or describes. It goes back with that: alone it would hide what others have written there. */
  goesWith?: ContentKey;
  /**
   * Who alone may write it: the service, also when it publishes a board, whoever decides about the board's link, or may make
   * public templates.
   */
  setBy?: 'SERVICE' | 'PUBLISHING' | 'EDITORS_BY_NAME' | 'TEMPLATE_MAKERS';
  /** Each clone has a value of its own. A change of any other field goes to the original. */
  isPerClone?: true;
  /** A copy begins without it. */
  isLeftByCopies?: true;
  /** A change gives the element a new version id. */
  isVersioned?: true;
  /** A change is worth telling other people about. */
  isNews?: true;
  /** It is large and only ever replaced whole. It stays plain in the store, so editors get it without a conversion. */
  isPlain?: true;
};

/** Looks, settings, and what comes by itself: no rule applies to them. */
type FieldWithoutRules =
  | 'captionModified'
  | 'media'
  | 'mediaType'
  | 'secondaryColor'
  | 'background'
  | 'icon'
  | 'transparent'
  | 'collapsed'
  | 'description'
  | 'start'
  | 'end'
  | 'permissionId'
  | 'conversionPostponed'
  | 'document'
  | 'header-card'
  | 'canvasOrigin'
  | 'inbox'
  | 'defaultColorPalette'
  | 'templateCollection'
  | 'originalTitle'
  | 'originalColor'
  | 'originalSecondaryColor'
  | 'originalIcon'
  | 'titleSuggestionAck'
  | 'deleteTasksDismissed'
  | 'lineStyle'
  | 'lineWeight'
  | 'startStyle'
  | 'endStyle'
  | 'control'
  | 'link'
  | 'linkType'
  | 'favicon'
  | 'provider'
  | 'previewReady'
  | 'previewError'
  | 'uploadId'
  | 'uploadFilename'
  | 'uploadSize'
  | 'uploadedTime'
  | 'replacingUpload'
  | 'audioOnly'
  | 'mediaPlayerAutoplay'
  | 'mediaPlayerLoop'
  | 'showFullAspectRatio'
  | 'showBackground'
  | 'showColorValue'
  | 'originalText';

/** What must be known of every other content field beside its type. */
const CONTENT_FIELDS = {
  textContent: { holds: 'RICH_TEXT', isVersioned: true, isNews: true, isPlain: true },
  caption: { holds: 'RICH_TEXT', isVersioned: true, isNews: true, isPlain: true },
  showCaption: { goesWith: 'caption' },
  title: { holds: 'WORDS', isVersioned: true, isNews: true },
  showTitle: { goesWith: 'title' },
  url: { holds: 'WORK', isNews: true },
  image: { holds: 'WORK', isNews: true },
  originalImage: { goesWith: 'image' },
  imageEditorData: { goesWith: 'image' },
  file: { holds: 'WORK', isNews: true },
  reactions: { holds: 'WORK' },
  color: { holds: 'WORK' },
  linkTo: { isNews: true },
  threadId: { setBy: 'SERVICE', isLeftByCopies: true },
  hasClones: { setBy: 'SERVICE', isLeftByCopies: true },
  autoHeight: { isPerClone: true },
  maxHeight: { isPerClone: true },
  minHeight: { isPerClone: true },
  width: { isPerClone: true },
  height: { isPerClone: true },
  locked: { isPerClone: true },
  clone: { isPerClone: true, isLeftByCopies: true },
  displayMode: { isPerClone: true },
  showMedia: { isPerClone: true },

  // Boards and aliases
  welcomeMessage: { holds: 'WORDS', setBy: 'EDITORS_BY_NAME' },
  showWelcomeMessage: { goesWith: 'welcomeMessage', setBy: 'EDITORS_BY_NAME' },
  welcomeMessageModifierId: { goesWith: 'welcomeMessage', setBy: 'EDITORS_BY_NAME' },
  publishedMediaDownloadDisabled: { setBy: 'EDITORS_BY_NAME' },
  embedGenerated: { setBy: 'EDITORS_BY_NAME' },
  published: { setBy: 'PUBLISHING', isLeftByCopies: true },
  publicEditEnabled: { setBy: 'PUBLISHING', isLeftByCopies: true },
  publishedFeedbackEnabled: { setBy: 'PUBLISHING', isLeftByCopies: true },
  publishedPasswordProtected: { setBy: 'PUBLISHING', isLeftByCopies: true },
  isTemplate: { isLeftByCopies: true },
  templateLink: { isLeftByCopies: true },
  templateExampleLink: { isLeftByCopies: true },
  isPublicTemplate: { setBy: 'TEMPLATE_MAKERS', isLeftByCopies: true },
  isPublicTemplateChild: { setBy: 'TEMPLATE_MAKERS', isLeftByCopies: true },

  // To-dos and their lists
  isComplete: { holds: 'WORK' },
  assignments: { holds: 'WORK' },
  showAssignments: { goesWith: 'assignments' },
  dueDate: { holds: 'WORK' },
  showDueDate: { goesWith: 'dueDate' },
  hasDueDateTime: { goesWith: 'dueDate' },
  dueReminder: { goesWith: 'dueDate' },
  dueReminderTimestamp: { goesWith: 'dueDate' },

  // Tables, drawings and lines
  tableContent: { holds: 'WORK', isVersioned: true, isNews: true, isPlain: true },
  drawing: { holds: 'WORK', isPlain: true },
  lineLabel: { holds: 'WORDS' },
  lineLabelEnabled: { goesWith: 'lineLabel' },
} satisfies Record<Exclude<ContentKey, FieldWithoutRules>, FieldRules>;

type Fields = typeof CONTENT_FIELDS;

export type KeyWith<Rule extends keyof FieldRules, Value extends FieldRules[Rule]> = {
  [Key in keyof Fields]: Fields[Key] extends Record<Rule, Value> ? Key : never;
}[keyof Fields];

export const getFieldRules = (key: ContentKey) => (CONTENT_FIELDS as { [Key in ContentKey]?: FieldRules })[key];

export const getKeysWith = <Rule extends keyof FieldRules, const Value extends FieldRules[Rule]>(
  rule: Rule,
  value: Value,
) =>
  (Object.keys(CONTENT_FIELDS) as ContentKey[]).filter(
    (key): key is KeyWith<Rule, Value> => getFieldRules(key)?.[rule] === value,
  );

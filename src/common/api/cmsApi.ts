/** `date` is a day in ISO form, `url` a path of the service. */
export type Release = { _id: string; title: string; date: string; version: string; body: string; url: string };

/** With `showTextEntry` the user types an answer of their own. */
export type SegmentOption = { id: string; title: string; showTextEntry?: boolean; textEntryPlaceholder?: string };

export type SegmentSkillsConfig = {
  skillsPanelTitle: string;
  skills: SegmentOption[];
  companySizeTitle?: string;
  companySizeOptions?: SegmentOption[];
};

export type SegmentPickerData = {
  contextPanelTitle: string;
  contexts: (SegmentOption & { skillsConfig: SegmentSkillsConfig })[];
};

export type RelevantSegmentData = { suggestedBoardTitles: string[] };

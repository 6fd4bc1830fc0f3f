// In a pattern, `%` stands for the topic, or for the text of an element.

export const IDEA_PATTERNS = [
  'Sketch the smallest version of % that could be ready in a week',
  'Describe % through the eyes of somebody who meets it for the first time',
  'Collect five pictures that capture the mood of %',
  'Borrow a rule from a very different field and apply it to %',
  'List what people expect from %, then turn one expectation upside down',
  'Imagine % with ten times the budget, then with none',
  'Pick one detail of % and make it the signature',
  'Tell the story of % in three scenes: before, during and after',
  'Think up the worst possible take on %, and look for the good idea inside it',
  'Find a partner who would bring a new audience to %',
  'Take one thing away from % and see whether it is missed',
  'Write the headline you would like to read about % a year from now',
];

/**
 * Patterns are used in this order, so the first ones open the answer. Those without `%` read the
 * same for each topic and are therefore given once per conversation.
 */
export const TASK_PATTERNS = [
  'Write down the goal for % in one sentence',
  'Gather references for %',
  'Set a budget and a deadline',
  'Make a rough first draft of the plan for %',
  'Ask three people for feedback',
  'Decide who is responsible for each part',
  'List the materials and tools needed for %',
  'Name the biggest risk, and a fallback for it',
  'Run a small trial',
  'Book a date to review %',
];

/**
 * Seven patterns last for two answers on one topic, five questions and then two. After that the
 * assistant says it has nothing left.
 */
export const QUESTION_PATTERNS = [
  'Who gains most from %, and who is left out?',
  'What would make % a success?',
  'What are we assuming about % without having checked?',
  'Who has tried something like %, and what did they learn?',
  'What is the hardest part of %?',
  'What happens if we do nothing?',
  'Which decision about % will be hard to take back?',
];

/**
 * The quotes belong to the pattern, because the text of an element is filled in bare, while a
 * board's topic brings its own. With three elements, the first answer explores variations of the
 * first two.
 */
export const ELEMENT_IDEA_PATTERNS = ['Explore three variations of “%”', 'Try the opposite of “%”'];
/**
 * Gives one task per element and at most two per answer, so five different elements last for three
 * answers.
 */
export const ELEMENT_TASK_PATTERNS = ['Decide the next step for “%”'];

/**
 * `mood` is tested against the topic and the notes together. The keys of `colors` are the names
 * shown, suggested in the order written.
 */
type Palette = { mood: RegExp; colors: Record<string, string> };

/**
 * A word must start where the text has a word boundary but may end anywhere, so `caf` finds "café"
 * and `bak` finds "bakery". A word that must also end there brings its own boundary, as `seas?\\b`
 * does to pass over "season".
 */
const palette = (words: string, colors: Palette['colors']): Palette => ({
  mood: new RegExp(`\\b(?:${words})`, 'i'),
  colors,
});

/**
 * With no matching mood, suggestions start at the first palette. Five colors fill one answer, so
 * asking for more moves on to the next palette. Names must differ across palettes, since a
 * repeated name would count as already given.
 */
export const PALETTES = [
  palette('seas?\\b|seaside|ocean|beach|water|coast|blue|calm', {
    'Deep sea': '#12436D',
    Lagoon: '#2A9DB5',
    'Sea foam': '#A8DCD1',
    Sand: '#EFDDB8',
    Coral: '#F2795C',
  }),
  palette('garden|forest|herb|plant|nature|green|spring', {
    Pine: '#24483A',
    Fern: '#5B8C51',
    Sage: '#B4C7A0',
    Linen: '#F3EEDF',
    Clay: '#B5693F',
  }),
  palette('autumn|warm|coffee|caf|bak|wood|cos[iy]|coz[iy]', {
    Espresso: '#40291F',
    Rust: '#B2492B',
    Amber: '#E39A2D',
    Oat: '#EBD9BF',
    Olive: '#77743A',
  }),
  palette('party|festival|kid|child|play|bold|summer', {
    Poppy: '#EF3E4A',
    Sunshine: '#FFC933',
    Mint: '#2FCB9B',
    Cobalt: '#2D5BE3',
    Bubblegum: '#FF9EC7',
  }),
  palette('night|tech|space|dark|winter|modern', {
    Midnight: '#12162E',
    Indigo: '#3D3A99',
    Violet: '#8D6BF2',
    Ice: '#D9E8F7',
    Neon: '#3DF2D0',
  }),
  palette('wedding|soft|gentle|flower|pastel|baby', {
    Blush: '#F4C9C6',
    Lavender: '#C9BFE6',
    Cream: '#FBF4E6',
    Eucalyptus: '#A3BFB0',
    Plum: '#6B4560',
  }),
];

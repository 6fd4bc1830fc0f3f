/** The heading and the prompt belong to the template, the examples only to its example board. */
export type TemplateColumn = { title: string; color: string; prompt: string; examples: string[]; isToDo?: boolean };

export type BuiltInTemplate = {
  id: string;
  title: string;
  category: string;
  keywords: string;
  columns: TemplateColumn[];
};

const notes = (title: string, color: string, prompt: string, ...examples: string[]) => ({
  title,
  color,
  prompt,
  examples,
});
const toDos = (...column: Parameters<typeof notes>): TemplateColumn => ({ ...notes(...column), isToDo: true });

/** Best first. */
export const BUILT_IN_TEMPLATES: readonly BuiltInTemplate[] = [
  {
    id: 'project-plan',
    title: 'Project plan',
    category: 'Planning',
    keywords: 'goals, milestones, roadmap, tasks',
    columns: [
      notes(
        'Goal',
        'BLUE',
        'What will be different when this is done?',
        'Open the courtyard to the neighbourhood by midsummer.',
        'Success: fifty people at the first long table.',
      ),
      notes(
        'Milestones',
        'PURPLE',
        'The few dates that everything else hangs on.',
        'March: drawings approved',
        'May: paving and planting',
        'June: opening night',
      ),
      toDos(
        'Next steps',
        'GREEN',
        'Small enough to finish this week.',
        'Measure the gate',
        'Get a second quote for drainage',
        'Apply for the permit',
      ),
      notes(
        'Risks',
        'ORANGE',
        'What could get in the way, and what then?',
        'Reclaimed brick takes six weeks to arrive: order it first.',
      ),
    ],
  },
  {
    id: 'brainstorm',
    title: 'Brainstorm',
    category: 'Creative work',
    keywords: 'ideas, workshop, thinking',
    columns: [
      notes(
        'The question',
        'BLUE',
        'Start with "How might we".',
        'How might we bring people into the shop on weekday mornings?',
      ),
      notes(
        'Ideas',
        'YELLOW',
        'One idea a note. Judge later.',
        'A reading hour for parents with prams',
        'Lend desks to people who work from home',
        'A breakfast club with the bakery next door',
      ),
      notes('Favourites', 'GREEN', 'Drag the three best ideas here.', 'Open at seven for commuters'),
    ],
  },
  {
    id: 'weekly-plan',
    title: 'Weekly plan',
    category: 'Planning',
    keywords: 'week, schedule, to-do, personal',
    columns: [
      notes('Focus', 'PURPLE', 'The one thing that makes this a good week.', 'Send the first chapter to Mira.'),
      toDos('Early in the week', 'BLUE', 'Hard things first.', 'Outline the chapter', 'Call the archive'),
      toDos('Later in the week', 'GREEN', 'Leave room for surprises.', 'Read the draft aloud', 'Send the invoices'),
      notes('Not this week', 'GREY', 'Park it here and forget it.', 'Rework the website'),
    ],
  },
  {
    id: 'creative-brief',
    title: 'Creative brief',
    category: 'Creative work',
    keywords: 'design, client, campaign, brand',
    columns: [
      notes('Background', 'BLUE', 'Who is asking, and why now?', 'A family roastery is opening its first café.'),
      notes('Audience', 'PINK', 'Who should care?', 'Neighbours who buy their coffee at the station out of habit.'),
      notes(
        'Message and tone',
        'ORANGE',
        'One sentence, and three adjectives.',
        'Roasted around the corner, this morning.',
        'Warm, plain, a little dry',
      ),
      toDos('Deliverables', 'GREEN', 'What is handed over, and when?', 'Shop sign', 'Cups and bags', 'Opening poster'),
    ],
  },
  {
    id: 'meeting-notes',
    title: 'Meeting notes',
    category: 'Teamwork',
    keywords: 'agenda, minutes, decisions',
    columns: [
      notes('Agenda', 'BLUE', 'Put each topic as a question.', 'Do we move the launch?', 'Who covers August?'),
      notes(
        'Decisions',
        'PURPLE',
        'What was settled, and why.',
        'The launch stays. The import feature follows two weeks later.',
      ),
      toDos(
        'Actions',
        'GREEN',
        'Each with a name and a date.',
        'Tell the pilot customers',
        'Share the holiday calendar',
      ),
    ],
  },
  {
    id: 'retrospective',
    title: 'Retrospective',
    category: 'Teamwork',
    keywords: 'review, feedback, sprint, lessons',
    columns: [
      notes('Went well', 'GREEN', 'What should we keep doing?', 'Reviews within a day', 'Showing rough work early'),
      notes(
        'Was hard',
        'ORANGE',
        'Describe the situation, not the person.',
        'The scope changed twice in the last week',
      ),
      toDos('To try', 'BLUE', 'Two or three experiments are plenty.', 'Freeze the scope on Monday'),
    ],
  },
  {
    id: 'story-outline',
    title: 'Story outline',
    category: 'Creative work',
    keywords: 'writing, novel, film, plot, characters',
    columns: [
      notes(
        'Characters',
        'PINK',
        'What does each of them want?',
        'Ines keeps the lighthouse, and wants to be left alone.',
        'Tomas has come to automate it.',
      ),
      notes('Beginning', 'GREEN', 'What upsets the ordinary day?', 'The supply boat brings a passenger.'),
      notes('Middle', 'YELLOW', 'How does it get worse?', 'A storm keeps him on the island for nine days.'),
      notes('End', 'PURPLE', 'What has changed for good?', 'She takes the boat. He stays.'),
    ],
  },
];

import type { Plugin } from 'vite';
import { cutFirstBundle } from './lib/cutFirstBundle.ts';

/**
 * Code that is loaded together, by the files that are asked for. Left alone, the bundler cuts it into some fifty
 * pieces, each requested and compressed by itself. What several groups import is little, and has a file of its own.
 */
const GROUPS = {
  lines: ['LineContainer.tsx', 'QuickLineCreationTool.tsx'],
  boardSearch: ['BoardSearchPanel.tsx'],
  editor: ['CardLiveEditor.tsx', 'textTools.tsx'],
  selectionTools: ['DesktopColorTool.tsx', 'ReactionTool.tsx', 'arrangementTools.tsx', 'ConnectTool.tsx'],
  TaskListContainer: ['TaskListContainer.tsx', 'TaskContainer.tsx', 'TaskPresentational.tsx'],
  TableContainer: ['TableContainer.tsx'],
  CommentThreadContainer: ['CommentThreadContainer.tsx'],
  phone: ['MobileWorkspace.tsx', 'TouchManager.tsx'],
};

/**
 * React makes errors while it starts, and for each the browser looks up the lines of all code that is being started.
 * In one bundle with the whole application that takes longer than starting it.
 */
const REACT = /\/node_modules\/(react|react-dom|scheduler)\/|\/renderView\.ts$/;

const EDITOR_LIBRARY = /\/node_modules\/(@tiptap\/|prosemirror-)/;

function collect(startIds: string[], getNextIds: (id: string) => readonly string[] | undefined) {
  const found = new Set(startIds);
  for (const id of found) for (const nextId of getNextIds(id) ?? []) found.add(nextId);
  return found;
}

export function bundleGroupsPlugin(): Plugin {
  const groupNames = new Map<string, string>();
  let firstBundle = new Map<string, string>();

  return {
    name: 'bundle-groups',
    apply: 'build',

    buildEnd(error) {
      if (error) return;
      const ids = [...this.getModuleIds()];
      const withImports = (startIds: string[]) => collect(startIds, (id) => this.getModuleInfo(id)?.importedIds);
      const findFile = (file: string) =>
        ids.find((id) => id.endsWith(`/${file}`)) ?? this.error(`The page has no file ${file} to begin a bundle with.`);

      firstBundle = cutFirstBundle(findFile('client/index.html'), (id) => this.getModuleInfo(id));
      const library = ids.filter((id) => EDITOR_LIBRARY.test(id));
      const needingLibrary = collect(library, (id) => this.getModuleInfo(id)?.importers);

      // What needs the editor's library is kept apart, so that a form which shares a helper with the editor does not load
      // all of that.
      function nameBundle(id: string, group: string) {
        if (needingLibrary.has(id)) return 'editorCore';
        return groupNames.has(id) ? 'shared' : group;
      }
      for (const [group, files] of Object.entries(GROUPS)) {
        for (const id of withImports(files.map(findFile))) {
          if (!firstBundle.has(id)) groupNames.set(id, nameBundle(id, group));
        }
      }
    },

    outputOptions: (options) => ({
      ...options,
      codeSplitting: {
        includeDependenciesRecursively: false,
        groups: [
          { name: 'react', test: REACT },
          { name: (id) => firstBundle.get(id), debugName: 'first bundle' },
          { name: (id) => groupNames.get(id), debugName: 'groups' },
        ],
      },
    }),
  };
}

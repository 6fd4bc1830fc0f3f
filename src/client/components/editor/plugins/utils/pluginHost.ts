import {
  CompositeDecorator,
  DefaultDraftBlockRenderMap,
  type DraftHandleValue,
  type EditorProps,
  EditorState,
  getDefaultKeyBinding,
} from 'draft-js';
import type { KeyboardEvent, SyntheticEvent } from 'react';
import { pasteWithoutPictures } from '../../customRichUtils/pastedHtml.ts';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { EditorHostProps, EditorPlugin, PluginFunctions } from '../pluginTypes.ts';
import { handleWith } from './handleWith.ts';

const { handled, notHandled } = HANDLER_RETURN_VALUES;

const PARAGRAPH_RENDER_MAP = { unstyled: { element: 'div', aliasedElements: ['p'] } };

type DecoratorProps = Pick<EditorHostProps, 'filterQuery'>;

const collateDecorators = (plugins: EditorPlugin[]) => plugins.flatMap((plugin) => plugin.decorators ?? []);

const getDynamicDecoratorSpecs = (plugins: EditorPlugin[], props: DecoratorProps) =>
  plugins.flatMap((plugin) => plugin.dynamicDecorators?.(props) ?? []);

export const createCompositeDecorator = (plugins: EditorPlugin[], props: DecoratorProps) =>
  new CompositeDecorator([...getDynamicDecoratorSpecs(plugins, props), ...collateDecorators(plugins)]);

/** The props by which the framework's editor asks the plugins. */
export function composePlugins(plugins: EditorPlugin[], editor: PluginFunctions) {
  const ask = (handle: (plugin: EditorPlugin) => DraftHandleValue | undefined) =>
    plugins.some((plugin) => handle(plugin) === handled) ? handled : notHandled;
  const merge = <Part>(getPart: (plugin: EditorPlugin) => Part) => Object.assign({}, ...plugins.map(getPart));
  const { getEditorState, setEditorState } = editor;
  const blockRenderMap = [{ blockRenderMap: PARAGRAPH_RENDER_MAP }, ...plugins]
    .flatMap((plugin) => Object.entries(plugin.blockRenderMap ?? {}))
    .reduce((map, [type, config]) => map.set(type, config), DefaultDraftBlockRenderMap.clear());

  return {
    keyBindingFn(event: KeyboardEvent) {
      // Return and Escape are prevented by the framework before it asks.
      const wasPrevented = event.defaultPrevented;
      for (const plugin of plugins) {
        const command = plugin.keyBindingFn?.(event, editor);
        const isTaken = event.defaultPrevented !== wasPrevented || event.isPropagationStopped();
        if (command || isTaken) return command ?? null;
      }
      const command = getDefaultKeyBinding(event);
      // The browser has to undo what it has corrected itself.
      if (command !== 'undo' || getEditorState().getLastChangeType() === 'spellcheck-change') return command;
      // The framework undoes a typed letter only a moment later, and would lose another undo that is pressed before.
      event.preventDefault();
      setEditorState(EditorState.undo(getEditorState()));
      return null;
    },
    handleKeyCommand: (command) => ask((plugin) => plugin.handleKeyCommand?.(command, getEditorState(), editor)),
    handleBeforeInput: (text) => ask((plugin) => plugin.handleBeforeInput?.(text, getEditorState(), editor)),
    handleReturn: (event: KeyboardEvent) => ask((plugin) => plugin.handleReturn?.(event, getEditorState(), editor)),
    handlePastedText(text, html) {
      if (ask((plugin) => plugin.handlePastedText?.(text, html, getEditorState(), editor)) === handled) return handled;
      return handleWith(editor, pasteWithoutPictures(getEditorState(), html ?? '', blockRenderMap));
    },
    onBlur(event: SyntheticEvent) {
      for (const plugin of plugins) plugin.onBlur?.(event, editor);
    },
    blockRendererFn: (block) => plugins.map((plugin) => plugin.blockRendererFn?.(block, editor)).find(Boolean),
    blockStyleFn: (block) => plugins.flatMap((plugin) => plugin.blockStyleFn?.(block) ?? []).join(' '),
    blockRenderMap,
    customStyleMap: merge((plugin) => plugin.customStyleMap),
    customStyleFn: (styles) => merge((plugin) => plugin.customStyleFn?.(styles)),
  } satisfies Partial<EditorProps>;
}

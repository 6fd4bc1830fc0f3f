import type { ChainedCommands, Editor } from '@tiptap/core';
import { JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { Button } from '../../../../../../components/buttons/Button.tsx';
import {
  useActiveTiptapEditorCallback,
  useTiptapActiveEditorSelector,
} from '../../../../../../components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { Icon } from '../../../../../../components/icons/Icon.tsx';
import { ShortcutKeyGroup } from '../../../../../../components/shortcuts/ShortcutKeyGroup.tsx';
import { classNames } from '../../../../../../utils/classNames.ts';
import './BlockStyleList.scss';

type BlockStyle = {
  name: string;
  className: string;
  shortcut: string[];
  isActive: (editor: Editor) => boolean;
  apply: (commands: ChainedCommands) => ChainedCommands;
};

const heading = (level: 1 | 2, name: string, className: string): BlockStyle => ({
  name,
  className,
  shortcut: ['cmd', 'shift', `${level}`],
  isActive: (editor) => editor.isActive(JsonNodeType.heading, { level }),
  apply: (commands) => commands.setHeading({ level }),
});

const BLOCK_STYLES: BlockStyle[] = [
  heading(1, 'Large heading', 'header-one'),
  heading(2, 'Heading', 'header-two'),
  {
    name: 'Normal text',
    className: 'unstyled',
    shortcut: ['cmd', 'shift', '0'],
    isActive: (editor) => editor.isActive(JsonNodeType.paragraph) && !editor.isActive(JsonNodeType.blockquote),
    apply: (commands) => commands.clearBlockNodes(),
  },
  {
    name: 'Small text',
    className: 'small-text',
    shortcut: ['cmd', 'shift', '9'],
    isActive: (editor) => editor.isActive(JsonNodeType.smallText),
    apply: (commands) => commands.setSmallText(),
  },
  {
    name: 'Code',
    className: 'code-block',
    shortcut: ['cmd', '.'],
    isActive: (editor) => editor.isActive(JsonNodeType.codeBlock),
    apply: (commands) => commands.toggleCodeBlock(),
  },
  {
    name: 'Quote',
    className: 'blockquote',
    shortcut: ['cmd', 'shift', 'B'],
    isActive: (editor) => editor.isActive(JsonNodeType.blockquote),
    apply: (commands) => commands.toggleBlockquote(),
  },
];

function TextStyleEntry({ name, className, shortcut, isActive, apply }: BlockStyle) {
  const active = useTiptapActiveEditorSelector((editor) => Boolean(editor && isActive(editor)));
  const handleSelect = useActiveTiptapEditorCallback(
    (editor) => editor && !active && apply(editor.chain().focus()).run(),
  );

  return (
    <Button className="TextStyleEntry" aria-label={name} aria-pressed={active} onClickFn={handleSelect}>
      <span className={classNames('block-style-text', className)}>{name}</span>
      {active ? <Icon name="block-style-tick" /> : <ShortcutKeyGroup shortcut={shortcut} size="small" preferSymbol />}
    </Button>
  );
}

export const BlockStyleList = () => (
  <div className="BlockStyleList">
    {BLOCK_STYLES.map((style) => (
      <TextStyleEntry key={style.name} {...style} />
    ))}
  </div>
);

import { expect, it } from 'vitest';
import { convertMarkdownToTiptapContent } from '#common/documentEditor/conversion/convertMarkdown.ts';
import { readRichText } from './blocks.ts';
import { writeMarkdown } from './writeText.ts';

it.each([
  ['links and addresses', 'See [`docs[1]`](<https://a.example/x_(y)>) and <https://b.example/a_b> now'],
  [
    'mail addresses and phone numbers',
    '[ann@a.example](<mailto:ann@a.example>) [call](<tel:110>) [text](<sms:+4930110>)',
  ],
  ['characters that mark nothing', '\\# 2 \\* 3 \\* 4 \\<b\\> \\[x\\](y:z) a\\|b \\`e\\` \\\\\\*\n\n1\\. Learn'],
  ['marks beside each other', '**bold*****and italic*** ~~gone~~ `` a `b` `c` ``'],
  ['a heading that ends with a hash', '## Learn C#'],
  ['the numbers of a list, and the lists beside it', '3. c\n4. d\n\n- e\n- [x] f\n    - [ ] g\n- [ ] h'],
  ['an item of several blocks', '- a  \n    line\n\n    second\n\n    ```\n    x\n      y\n    ```\n    1. b\n- c'],
  ['code with a fence in it', '````md\na\n```js\nb\n```\n\n  c\n````\n\nafter'],
  ['broken lines and quotes', 'one  \ntwo\n\n> three  \n> four\n>\n> five'],
])('what it writes, it reads: %s', (_name, text) => {
  const written = `# Plan\n\n${text}\n`;
  expect(writeMarkdown(readRichText(convertMarkdownToTiptapContent(written), 0))).toBe(written);
});

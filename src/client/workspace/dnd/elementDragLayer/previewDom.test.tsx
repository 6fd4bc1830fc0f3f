import { expect, it } from 'vitest';
import { appendDomClone } from './previewDom.ts';

it('copies a link that is being played without its player', () => {
  const [link, box] = [document.createElement('div'), document.createElement('div')];
  link.innerHTML = '<div class="RichMedia"><img alt="" /><iframe title="Film"></iframe><video autoplay></video></div>';
  expect(appendDomClone(link, box).innerHTML).toBe('<div class="RichMedia"><img alt=""></div>');
});

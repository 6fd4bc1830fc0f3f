import { render } from '@testing-library/react';
import { Map as ImMap } from 'immutable';
import { expect, it } from 'vitest';
import { ElementIconBase } from './ElementIcon.tsx';
import { getAcronyms, makeStringIconDef } from './elementIconUtils.ts';

it.each([
  ['kiwi lime mango', 'klm kl k l m'],
  ['design', 'desi des de d e s i g n'],
  ['New Board', ''],
  ['new board', 'nb n b'],
  ['the plan', 'tp t p'],
  ['On the Road', 'road roa ro r o a d'],
  ['of the and', ''],
  ['2026 goals!', '2g 2 g'],
  ['𠮷野', '𠮷野 𠮷 野'],
])('offers for the title %j the letters %j', (title, expected) => {
  expect(getAcronyms(title).join(' ')).toBe(expected);
});

it.each([
  btoa('<svg xmlns="http://www.w3.org/2000/svg" onload="alert(1)"><style>body{display:none}</style></svg>'),
  btoa(`<svg xmlns="http://www.w3.org/2000/svg">${'<g opacity=".9">'.repeat(4000)}</svg>`),
  btoa('<svg xmlns="http://www.w3.org/2000/svg"><path style="mask-image:url(data:image/gif;base64,AA)"/></svg>'),
  'AAAA),url(https://elsewhere.example/watch',
  'A',
  { not: 'a text' },
])('lets nothing of the stored picture %j into the page', (svg) => {
  const { container } = render(<ElementIconBase icon={{ svg }} />);
  expect(container.innerHTML).not.toMatch(/<svg|<style|elsewhere|mask/);
});

it('spins during a search only when asked to, and fades in what follows', () => {
  const icon = ImMap(makeStringIconDef('Abc'));
  const { container, rerender, queryByRole } = render(<ElementIconBase icon={icon.set('fetching', true)} enableFade />);
  expect(container.querySelector('.StringIcon:not(.faded) .string-icon-3')?.textContent).toBe('ABC');

  rerender(<ElementIconBase icon={icon.set('fetching', true)} showLoading enableFade />);
  expect(queryByRole('progressbar')).not.toBeNull();

  rerender(<ElementIconBase icon={icon} showLoading enableFade />);
  expect(container.querySelector('.StringIcon.faded')).not.toBeNull();
});

import { expect, it } from 'vitest';
import { getDownloadName } from './downloadName.ts';

const plan = { filename: 'Plan.PDF', mime: 'application/pdf' };

it.each([
  ['IMAGE', { uploadFilename: 'Übergrößen-Äpfel.jpg' }, '_bergr_en-_pfel.jpg', 'Übergrößen-Äpfel.jpg'],
  ['IMAGE', { uploadFilename: 'Äpfel.png' }, 'edited.jpeg', 'Äpfel.jpeg'],
  ['IMAGE', { file: { mime: 'image/png' } }, 'abc?x=1', 'abc.png'],
  ['IMAGE', {}, '%C3%84pfel.webp?x=1', 'Äpfel.webp'],
  ['FILE', { file: plan }, 'Plan.PDF', 'Plan.PDF'],
  ['FILE', { file: plan, title: 'Garden 2.0' }, 'Plan.PDF', 'Garden 2.0.pdf'],
  ['FILE', { file: plan, title: 'garden.pdf' }, 'Plan.PDF', 'garden.pdf'],
] as const)(
  'saves an element of type %s with %j, stored as %s, under the name %s',
  (elementType, content, name, expected) => {
    expect(getDownloadName({ elementType, content }, `https://files.example/storage/a/${name}`)).toBe(expected);
  },
);

it('names a picture at once, however long the type is that somebody has given it', () => {
  const file = { mime: `image/png${'+'.repeat(200_000)}\n;` };
  const start = performance.now();
  expect(getDownloadName({ elementType: 'IMAGE', content: { file } }, 'https://files.example/a')).toBe('a.png');
  expect(performance.now() - start).toBeLessThan(1000);
});

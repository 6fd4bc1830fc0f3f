import { drawing, line, lineIcon, rounded, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { circle, rect, rows, soundWave } from '../../paths.ts';

const LINK_GREY = '#A3A7AE';
const PLAYER_GREY = '#767C86';

const speaker = rounded('M1.75 6.25h2.5l3.5-3v9.5l-3.5-3h-2.5z');

const exportPage = (x: number) => [
  line(`M${x + 0.5} .5h12.25l6.75 6.75V25.5h-19z`, 1, { stroke: '#CACACA', fill: '#FFF' }),
  line(`M${x + 12.5} 1v6.5h6.5`, 1, { stroke: '#CACACA' }),
];

export const mediaIcons = {
  embed: lineIcon([18, 16], '#5F6672', glyphs.code, 0.95),
  'export-pdf': drawing([23, 26], '#E60B0B', ...exportPage(3), solid(rect(0, 4, 12, 7, 1))),
  'export-text': drawing([20, 26], '#929292', ...exportPage(0), line(rows(4.5, 12.5, 2, [11, 11, 11, 11]), 1)),
  'export-word': drawing([20, 26], '#2A579A', ...exportPage(0), line('M5.25 12.75l2.25 7.5 2.5-7 2.5 7 2.25-7.5')),
  'external-link': lineIcon(16, LINK_GREY, glyphs.external, 0.76, 1),
  'file-aftereffects': drawing(
    [32, 40],
    '#AF72FF',
    line(
      'M22 .75H4A3.25 3.25 0 0 0 .75 4v32A3.25 3.25 0 0 0 4 39.25h24A3.25 3.25 0 0 0 31.25 36V10zM21.75 1v9.25H31',
      1.5,
      { stroke: 'gray' },
    ),
    line('M7.5 30.25l4-10 4 10M9 27.25h5M18.5 26.75h6a3 3.4 0 1 0-.75 2.6'),
  ),
  'link-audio-icon': drawing(16, LINK_GREY, line(soundWave(1.75, 8, [1.5, 6.5, 12.5, 4.5, 8.5, 1.5]))),
  'link-fail': drawing(
    [16, 15],
    '#F6A623',
    line('M7.1 1.5a1 1 0 0 1 1.8 0l6.3 11.5a1 1 0 0 1-.9 1.5H1.7A1 1 0 0 1 .8 13z', 1),
    line('M8 5.75v3.25M8 11.75h0'),
  ),
  'link-icon': lineIcon(16, LINK_GREY, glyphs.link, 0.88),
  'link-map-icon': drawing(
    16,
    LINK_GREY,
    solid(`M8 16C3.7 12.3 1.5 9.2 1.5 6.5a6.5 6.5 0 0 1 13 0c0 2.7-2.2 5.8-6.5 9.5z${circle(8, 6.5, 2.5)}`),
  ),
  'link-video-icon': drawing(
    16,
    LINK_GREY,
    solid(`${circle(8, 8, 8)}M6 5.25v5.5q0 .8.7.4l4.6-2.75q.6-.4 0-.8L6.7 4.85q-.7-.4-.7.4z`),
  ),
  'media-player-fullscreen': drawing(
    16,
    '#FFF',
    line('M1.75 5.75v-4h4M10.25 1.75h4v4M14.25 10.25v4h-4M5.75 14.25h-4v-4'),
  ),
  'media-player-pause': drawing(16, PLAYER_GREY, solid(rect(3, 2, 3, 12, 1) + rect(10, 2, 3, 12, 1))),
  'media-player-play': drawing(16, PLAYER_GREY, rounded('M4.25 2.75 13.25 8l-9 5.25z')),
  'media-player-volume-loud': drawing(
    16,
    PLAYER_GREY,
    speaker,
    line('M10.75 6a3 3 0 0 1 0 4M12.75 3.75a6 6 0 0 1 0 8.5'),
  ),
  'media-player-volume-mute': drawing(16, PLAYER_GREY, speaker, line('M11 6l4 4M15 6l-4 4')),
  'media-player-volume-quiet': drawing([19, 16], '#929292', speaker, line('M11 5.5a3.5 3.5 0 0 1 0 5')),
  'play-arrow': drawing([19, 20], '#FFF', rounded('M2.5 1.5 17.5 10l-15 8.5z', 2)),
};

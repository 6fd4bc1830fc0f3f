/**
 * Pairs each ridge shape with each palette, which makes 3 × 6 = 18 landscapes, and draws one as
 * SVG when its draw function is called. The keys of both tables serve as keywords, and their first
 * words form the id. The seed comes from a picture's place in the tables, so a picture looks the
 * same every time, but reordering the tables changes drawings whose ids stay as they were.
 */
export const PICTURE_SIZE = { width: 1600, height: 1066 };

/** From the top of the sky to the nearest ground. */
const PALETTES = {
  'sunset orange red warm': ['#f2795c', '#ffd9a0', '#d9695f', '#9c4a63', '#4f2f52'],
  'day blue sky': ['#6fb3e8', '#e3f3fb', '#8fb4d1', '#517fa8', '#23466b'],
  'spring green forest': ['#b7dfd2', '#f6f7d9', '#93bf8f', '#56916c', '#245345'],
  'night dark moon purple': ['#151a3d', '#6a5a9e', '#433c78', '#2a2756', '#14142e'],
  'desert yellow sand': ['#f3c77b', '#fdf1d3', '#e5ad6b', '#c98149', '#8a4d30'],
  'winter white grey snow': ['#b4c0cf', '#f5f7fa', '#dde3ea', '#aab6c5', '#6f7f94'],
};

/** The height of the ground from -1 to 1, at a phase along the picture. */
const RIDGES = {
  // The arcsine of a sine is a zigzag of straight slopes, and the faster, smaller one adds minor
  // peaks.
  mountains: (phase: number) => Math.asin(Math.sin(2 * phase)) * 0.8 + Math.asin(Math.sin(5.3 * phase)) * 0.25,
  hills: (phase: number) => Math.sin(phase) * 0.7,
  'ocean sea waves water': (phase: number) => Math.sin(7 * phase) * 0.12,
};

function drawLandscape([sky, horizon, ...grounds]: string[], ridge: (phase: number) => number, seed: number) {
  const { width, height } = PICTURE_SIZE;
  const layers = grounds.map((color, depth) => {
    // SVG counts y downwards, so the grounds lie around 580, 740 and 900, with the nearer painted
    // over the farther. The shift of 2.1 keeps their outlines from running parallel.
    const getY = (x: number) => 580 + depth * 160 + 110 * ridge(x / 330 + seed + depth * 2.1);
    const points = Array.from({ length: width / 4 + 1 }, (_, step) => `${step * 4},${getY(step * 4).toFixed(1)}`);
    return `<polygon fill="${color}" points="0,${height} ${points.join(' ')} ${width},${height}"/>`;
  });
  // The circle's x stays from 300 to 1299: seed 3 gives 1110 % 1000 = 110, so 410.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <linearGradient id="sky" x2="0" y2=".65"><stop stop-color="${sky}"/><stop offset="1" stop-color="${horizon}"/></linearGradient>
    <rect width="100%" height="100%" fill="url(#sky)"/>
    <circle cx="${300 + ((seed * 370) % 1000)}" cy="300" r="95" fill="#fff" opacity=".85"/>${layers.join('')}</svg>`;
}

const firstWord = (words: string) => words.split(' ')[0];

/** The pictures are drawn here, so that the search needs no network and no licence. */
export const PICTURES = Object.entries(RIDGES).flatMap(([shape, ridge], row) =>
  Object.entries(PALETTES).map(([mood, colors], column) => ({
    id: `${firstWord(mood)}_${firstWord(shape)}`,
    description: `${firstWord(mood)} ${firstWord(shape)}`,
    keywords: `${mood} ${shape} landscape nature`.split(' '),
    color: colors[0],
    // Seeds differ while there are at most seven palettes; an eighth would share seed 7 with the
    // next row.
    draw: () => drawLandscape(colors, ridge, row * 7 + column),
  })),
);

export type Picture = (typeof PICTURES)[number];

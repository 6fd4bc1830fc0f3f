const landscape = `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="250"><path fill="#92c1f5" d="M0 0h400v250H0z"/><circle fill="#ffc92d" cx="270" cy="70" r="34"/><path fill="#147a70" d="M0 250V170l120-80 130 110 70-50 80 50v50z"/></svg>`;

const picture = new Blob([landscape], { type: 'image/svg+xml' });

export const SAMPLE_IMAGE = { width: 400, height: 250, regular: URL.createObjectURL(picture) };

const NAMES = [
  'Mira Lindholm',
  'Tomas Oduya',
  'Ines Kallio',
  'Wim Moreau',
  'Ada Brandt',
  'Noor Tan',
  'Leo Marsh',
  'Yuki Ito',
];

export const SAMPLE_USERS = NAMES.map((displayName, index) => {
  const [givenName = '', familyName] = displayName.split(' ');
  return {
    _id: `0000000${index}`.padEnd(24, '0'),
    name: { displayName, givenName, familyName },
    email: `${givenName.toLowerCase()}@brickyard.example`,
    isRegistered: true,
  };
});

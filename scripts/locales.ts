// Lists the regions in which each language is written, from the Unicode locale data that comes with Node.js. Run it
// with `npm run locales` after an update of Node.js.
import { writeFileSync } from 'node:fs';

const TARGET = 'src/client/user/account/accountModal/preferences/localeRegions.json';

const LETTERS = [...'abcdefghijklmnopqrstuvwxyz'];
const pairs = LETTERS.flatMap((first) => LETTERS.map((second) => first + second));
const languages = [...pairs, ...pairs.flatMap((pair) => LETTERS.map((third) => pair + third))];

/** A tag comes back whole only if there are formats of its own for it. */
const isListed = (tag: string) => new Intl.DateTimeFormat(tag).resolvedOptions().locale === tag;

const table = languages
  .filter((language) => isListed(language))
  .map((language) => [
    language,
    pairs.map((pair) => pair.toUpperCase()).filter((region) => isListed(`${language}-${region}`)),
  ])
  .filter(([, regions]) => regions.length > 0)
  .map(([language, regions]) => [language, [regions].flat().join(' ')]);

// Browsers report Norwegian by the code of its written form, and settings hold it so.
const { no: norwegian, ...others } = Object.fromEntries(table);

writeFileSync(TARGET, `${JSON.stringify({ ...others, nb: norwegian }, undefined, 2)}\n`);

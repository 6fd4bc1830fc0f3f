// Fills the data folder with accounts and boards for trying things out.
//   QUORVINE_SEED_PASSWORD=… npm run seed
import { MIN_PASSWORD_LENGTH } from '#common/validation/validationConstants.ts';
import { hashPassword } from '#server/app/components/auth/passwords.ts';
import { openData } from '#server/service.ts';
import { readSettingsOrEnd } from '#server/settings.ts';
import { addSampleData, SAMPLE_PEOPLE } from './lib/sampleData.ts';

const password = process.env.QUORVINE_SEED_PASSWORD ?? '';
// Comes before `openData`, so a password that is too short ends the run with the data folder
// untouched.
if (password.length < MIN_PASSWORD_LENGTH) {
  console.error(
    `Set QUORVINE_SEED_PASSWORD to the password of the new accounts: ${MIN_PASSWORD_LENGTH} characters or more.`,
  );
  process.exit(1);
}

const { dataDir } = readSettingsOrEnd();
const stores = openData(dataDir);
const people = Object.values(SAMPLE_PEOPLE);

// One sample email that is taken already stops the seeding, so a second run cannot add the same
// people twice, and a folder that has only some of them is not filled up.
if (people.some(({ email }) => stores.users.getByEmail(email))) {
  console.log(`${dataDir} has been seeded before; nothing was changed.`);
} else {
  // Hashed once for all the sample accounts; `addSampleData` gets the hash and not the password.
  const { sharedBoardId } = addSampleData(stores, await hashPassword(password));
  console.log(`Seeded ${dataDir}. Log in with your password as:`);
  for (const { email, description } of people) console.log(`  ${email.padEnd(24)}${description}`);
  console.log(`The shared board is at /${sharedBoardId}`);
}
// Reached from both branches, whether or not anything was added.
stores.db.close();

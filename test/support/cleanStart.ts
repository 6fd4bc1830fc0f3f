import { afterAll } from 'vitest';
import { forgetElementSizes } from '#client/canvas/layout/elementBoxes.ts';
import { syncedMeasurements } from '#client/components/measurementsStore/syncedMeasurements.ts';
import { deviceShelf } from '#client/offline/unsaved/deviceShelf.ts';
import { createMemoryShelf } from '#client/offline/unsaved/testing/memoryShelf.ts';
import { unsavedRecords } from '#client/offline/unsaved/unsavedRecords.ts';
import { typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';

// Files that share their modules find them as they were at first: the types of elements without views, and nothing left.
initialiseElementTypes();
// There is no database here.
Object.assign(deviceShelf, createMemoryShelf());

afterAll(async () => {
  forgetElementSizes();
  for (const id of Object.keys(syncedMeasurements)) delete syncedMeasurements[id];
  typingBufferSingleton.clear();
  await unsavedRecords.save();
});

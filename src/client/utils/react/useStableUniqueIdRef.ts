import { useState } from 'react';
import { randomString } from '#common/uid/randomString.ts';

/** A text that can serve as the id of a document node. */
export const useStableUniqueIdRef = () => useState(() => `uid-${randomString(12)}`)[0];

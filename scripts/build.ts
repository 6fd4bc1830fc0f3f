// An older version runs this before it hands over to an installed update: the command must keep its name.
import { readSettings } from '#server/settings.ts';
import { buildPageIfChanged } from './lib/buildPage.ts';

buildPageIfChanged(readSettings(process.env).pageDir);

import { startService } from '#server/service.ts';
import { readSettings } from '#server/settings.ts';
import { buildPageIfChanged } from './lib/buildPage.ts';

const settings = readSettings(process.env);
await buildPageIfChanged(settings.pageDir);

const service = await startService(settings).catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.close().then(() => process.exit(0)));
console.log(`Quorvine is ready at ${service.origin}`);

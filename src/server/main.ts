import { flushCompileCache } from 'node:module';
import { startService } from './service.ts';
import { readSettingsOrEnd } from './settings.ts';

const service = await startService(readSettingsOrEnd()).catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.close().then(() => process.exit(0)));
// Where the compile cache is switched on, a service that gets killed leaves it behind too.
flushCompileCache();
console.log(`The service listens at ${service.origin}`);

import { startService } from './service.ts';
import { readSettings } from './settings.ts';

const service = await startService(readSettings(process.env));
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.close().then(() => process.exit(0)));
console.log(`The service listens at ${service.origin}`);

import { spawn } from 'node:child_process';
import { createServer, type Plugin } from 'vite';
import { createClientConfig } from '#common/config/clientConfig.ts';
import { SERVER_TYPE } from '#common/config/configConstants.ts';
import { readSettingsOrEnd } from '#server/settings.ts';

const { host, port, filesPort, mail } = readSettingsOrEnd();
const pagePort = Math.max(port, filesPort) + 1;
const serviceOrigin = `http://${host}:${port}`;
const pageOrigin = `http://${host}:${pagePort}`;

const clientConfig = {
  ...createClientConfig({
    appOrigin: serviceOrigin,
    filesOrigin: `http://${host}:${filesPort}`,
    hasMailServer: mail !== undefined,
  }),
  urlBase: pageOrigin,
  serverType: SERVER_TYPE.development,
};
const writeClientConfig: Plugin = {
  name: 'write-client-config',
  transformIndexHtml: () => [{ tag: 'script', children: `window.__clientconf = ${JSON.stringify(clientConfig)};` }],
};

const service = spawn(process.execPath, ['--watch', 'src/server/main.ts'], {
  stdio: 'inherit',
  env: { ...process.env, QUORVINE_DEV_PAGE: pageOrigin },
});
process.on('exit', () => service.kill());
process.on('SIGINT', () => process.exit(0));

const page = await createServer({
  plugins: [writeClientConfig],
  // The main socket belongs to the page's own address.
  server: { host, port: pagePort, strictPort: true, proxy: { '/socket.io': { target: serviceOrigin, ws: true } } },
});
await page.listen();
console.log(`The page with hot reload is at ${pageOrigin}, the gallery of components at ${pageOrigin}/gallery/`);

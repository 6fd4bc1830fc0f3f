import { APP_NAME } from '#common/config/clientConfig.ts';

type PlainPage = { title: string; style: string; body: string };

/** A page that the service writes by itself. Its parts are markup. */
export const renderPlainPage = ({ title, style, body }: PlainPage) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="UTF-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <meta name="color-scheme" content="light dark" />
    <title>${title} - ${APP_NAME}</title>
    <style>${style}</style>
  </head>
  <body>
    <h1>${title}</h1>
    ${body}
  </body>
</html>`;

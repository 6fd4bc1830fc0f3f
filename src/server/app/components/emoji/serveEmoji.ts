import type { FastifyInstance } from 'fastify';
import { EMOJI_DATA_PATH, EMOJI_PICTURES_PATH, EMOJI_STYLES } from '#common/reactions/emoji.ts';
import { DAY, SECOND } from '#common/utils/timeUtil.ts';
import { readEmojiData } from './emojiData.ts';

/** In pixels: a picture at its simple density. */
const PICTURE_SIZE = 40;

const cacheFor = (time: number) => `public, max-age=${time / SECOND}`;

export function serveEmoji(app: FastifyInstance) {
  let json: string | undefined;

  app.get(EMOJI_DATA_PATH, async (_request, reply) => {
    json ??= JSON.stringify(await readEmojiData());
    return reply.type('application/json').header('Cache-Control', cacheFor(DAY)).send(json);
  });

  app.get<{ Params: { style: string; file: string } }>(
    `${EMOJI_PICTURES_PATH}/:style/:file`,
    async ({ params: { style, file } }, reply) => {
      const [, code, density] = /^([\da-f-]+)(@2x)?\.png$/.exec(file) ?? [];
      // The pictures' code is loaded late: its font takes a while to read.
      const { createEmojiPicture } = await import('./emojiPictures.ts');
      const isKnown = code && Object.values<string>(EMOJI_STYLES).includes(style);
      const picture = isKnown && (await createEmojiPicture(code, density ? 2 * PICTURE_SIZE : PICTURE_SIZE));
      if (!picture) return reply.code(404).send();
      return reply
        .type('image/png')
        .header('Cache-Control', cacheFor(30 * DAY))
        .send(picture);
    },
  );
}

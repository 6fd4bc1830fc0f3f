import type { FastifyInstance } from 'fastify';
import { EMOJI_DATA_PATH } from '#common/reactions/emoji.ts';
import { readEmojiData } from './emojiData.ts';

export function serveEmoji(app: FastifyInstance) {
  let json: string | undefined;

  app.get(EMOJI_DATA_PATH, async (_request, reply) => {
    json ??= JSON.stringify(await readEmojiData());
    return reply.type('application/json').header('Cache-Control', 'public, max-age=86400').send(json);
  });
}

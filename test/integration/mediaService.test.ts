/*
 * Tries the window's media client against a running test service, from an uploaded picture to an
 * exported board. The service starts first, the client configuration then points both of its
 * origins at it, and the token of a newly signed-up user is set before the first call. Each later
 * step builds on what an earlier one left behind, either the address of the stored picture or a
 * card on the user's home board.
 */
import { afterAll, expect, it, vi } from 'vitest';
import { setCurrentUserToken } from '#client/auth/authService.ts';
import { mediaService } from '#client/utils/services/mediaService.ts';
import { createClientConfig } from '#common/config/clientConfig.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { startTestService } from '#server/testing/testService.ts';

const service = await startTestService();
vi.stubGlobal('__clientconf', createClientConfig({ appOrigin: service.origin, filesOrigin: service.origin }));
afterAll(() => service.close());

it("stores pictures, describes links and exports boards for the window's client", async () => {
  const { token, homeId } = await service.signUp();
  setCurrentUserToken(token);
  const { image, link, export: exports } = mediaService;

  const picture = new File([new Uint8Array(await createPng(60, 30))], 'pond.png', { type: 'image/png' });
  const { data: stored } = await image.uploadMediaFile(picture);
  expect(stored).toMatchObject({ width: 60, height: 30, original: expect.any(String) });
  // The match above checks the shape but does not narrow the type, hence the cast. The address
  // serves both calls that follow.
  const { original: url } = stored as { original: string };
  expect((await image.resizeImage({ url })).data).toMatchObject({ width: 60, original: url });
  expect((await image.createThumbnail({ url })).data).toEqual({ thumb: expect.stringMatching(/^data:image/) });

  // Nothing normally listens on port 1, so the page cannot be fetched, and the answer must still
  // hold a link object; the empty pattern accepts one with any fields.
  expect((await link.fetchLink({ id: 'link', url: 'http://127.0.0.1:1/' })).data).toMatchObject({ link: {} });

  const textContent = convertSimpleStringToTiptapContent('One tree');
  service.seed.add('CARD', homeId, { location: onCanvas(homeId), content: { textContent } });
  const request = { elementId: homeId, format: 'linear', fileType: ExportMimeType.PLAIN_TEXT } as const;
  const { fileUrl = '' } = (await exports.exportElement(request)).data;
  expect(await (await fetch(fileUrl)).text()).toContain('One tree');
});

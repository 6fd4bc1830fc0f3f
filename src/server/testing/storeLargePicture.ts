import { PRESIGN_ROUTE, type PresignResponse } from '#common/api/attachmentsApi.ts';
import { callApi, type TestAccount } from './apiClient.ts';
import { createPng } from './sampleFiles.ts';

/** Stores a picture of nearly the largest size, and answers its address. */
export async function storeLargePicture(origin: string, { token, homeId }: TestAccount, padding = 49e6) {
  const data = Buffer.concat([await createPng(500, 500), Buffer.alloc(padding)]);
  const body = {
    filename: 'a.png',
    contentType: 'image/png',
    elementId: homeId,
    fileType: 'IMAGE',
    fileSize: data.length,
  };
  const { presignedUrl } = (await callApi<PresignResponse>(origin, PRESIGN_ROUTE, { token, body })).body;
  await fetch(presignedUrl, { method: 'PUT', body: data, headers: { 'Content-Type': '' } });
  return presignedUrl.replace(/\?.*/, '');
}

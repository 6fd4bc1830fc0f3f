/*
 * Lets the client's service functions talk to a small HTTP server that notes each request and
 * answers from a queue. A test fills the queue, calls the client and compares the noted requests,
 * or what the client made of the answers, with what it expects. Both lists are replaced before
 * each test. The server must be listening before the configuration is made, as its origin contains
 * the port.
 */
import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { fromJS } from 'immutable';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { setCurrentUserToken } from '#client/auth/authService.ts';
import { getCmsData } from '#client/cms/cmsSelector.ts';
import { fetchCmsData } from '#client/cms/cmsService.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { createThunkMiddleware } from '#client/store/thunkMiddleware.ts';
import { fetchEventSource } from '#client/utils/services/http/fetchEventSource.ts';
import { mediaService } from '#client/utils/services/mediaService.ts';
import { createClientConfig } from '#common/config/clientConfig.ts';

type Answer = (response: ServerResponse) => unknown;

let answers: Answer[] = [];
let requests: { line: string; headers: IncomingHttpHeaders; body: string }[] = [];

/**
 * The body is read to its end before the request is noted and answered, so a test that has its
 * answer also finds the complete request in the list. When the queue is empty the answer is {}
 * with status 200, which is enough for tests that look only at what was sent.
 */
const server = createServer(async (request, response) => {
  requests.push({ line: `${request.method} ${request.url}`, headers: request.headers, body: await text(request) });
  (answers.shift() ?? json({}))(response);
});
// Port 0 lets the system pick a free port, which is known only once the server listens.
await once(server.listen(0, '127.0.0.1'), 'listening');
const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
vi.stubGlobal('__clientconf', createClientConfig({ appOrigin: origin, filesOrigin: origin }));
setCurrentUserToken('stored');

function json(body: object, status = 200): Answer {
  return (response) => response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
}

beforeEach(() => {
  answers = [];
  requests = [];
});
// Closing alone waits for connections that are still open, such as a stream that a test has left
// unfinished, so these are cut as well.
afterAll(() => void server.close().closeAllConnections());

// The strict comparison tells the two kinds of result apart: templates are kept as an Immutable
// map, emoji as a plain object.
it.each([
  ['templates', fromJS({ list: [1] })],
  ['emoji', { list: [1] }],
])('fetches the content entry %s once, through a server error', async (name, expected) => {
  const { dispatch, getState } = createAppStore([createThunkMiddleware()]);
  const fetchEntry = () => dispatch(fetchCmsData(name)({ segments: ['a', 'b'] }));
  // Two callers and one failure make two requests: the first gets the 503, its repetition gets the
  // list, and both callers share that. Without sharing, the second caller would add a line of its
  // own.
  answers = [json({}, 503), json({ list: [1] })];

  await Promise.all([fetchEntry(), fetchEntry()]);

  expect(requests.map(({ line }) => line)).toEqual(Array(2).fill(`GET /api/cms/${name}?segments=a,b`));
  expect(getCmsData(name)(getState())).toStrictEqual(expected);
});

it('hands over streamed events whole, however their bytes are cut', async () => {
  const bytes = Buffer.from('data: one\n\ndata: café\n\n');
  let finish = () => {};
  answers = [
    (response) => {
      // In UTF-8 the é takes two bytes, so the last three bytes are its second half and the two
      // line breaks. The cut falls inside the letter, and decoding each part by itself would spoil
      // it.
      response.write(bytes.subarray(0, -3));
      finish = () => response.end(bytes.subarray(-3));
    },
  ];
  const seen: string[] = [];

  await fetchEventSource({
    url: 'talk',
    data: { a: 1 },
    // push returns the new length, which is 1 for the first event only. The rest of the stream is
    // thus sent after "one" has been handed over, which also shows that events do not wait for the
    // end.
    onmessage: ({ data }) => seen.push(data) === 1 && finish(),
    onclose: () => seen.push('closed'),
  });

  expect(seen).toEqual(['one', 'café', 'closed']);
  expect(requests).toMatchObject([
    { line: 'POST /api/talk', body: '{"a":1}', headers: { authorization: 'Bearer stored' } },
  ]);
});

it('opens a refused stream again only while the error handler names a delay', async () => {
  // The handler returns 1 for the 500, so the stream is opened again, and undefined for the 429,
  // which therefore ends the attempts and becomes the error.
  answers = [json({}, 500), json({}, 429)];
  await expect(fetchEventSource({ url: 'talk', onerror: vi.fn().mockReturnValueOnce(1) })).rejects.toThrow('429');
});

it('ends a cancelled stream without an error', async () => {
  // The response is never ended, so the fetch can finish only through the abort in onmessage.
  answers = [(response) => response.write('data: one\n\n')];
  const controller = new AbortController();
  const onerror = vi.fn();
  await fetchEventSource({ url: 'talk', signal: controller.signal, onmessage: () => controller.abort(), onerror });
  expect(onerror).not.toHaveBeenCalled();
});

it('asks the media service with the stored token, and only once', async () => {
  // Only one failure is queued. A repeated request would get the default {} and succeed, so the
  // expected rejection also shows that there was none. The array match further down admits exactly
  // one request, and it must carry the stored token although the query names another.
  answers = [json({}, 500)];
  const query = { boardId: 'b', permissionId: 'link', userToken: 'other' };
  await expect(mediaService.preview.fetchBoardPreview(query)).rejects.toThrow('500');
  expect(requests).toMatchObject([
    { line: 'GET /media/preview/b?p=link', headers: { authorization: 'Bearer stored' } },
  ]);
});

it('uploads a file as a form and a data URI as JSON', async () => {
  await mediaService.image.uploadMediaFile(new File(['pixels'], 'a.png'), { imageType: 'LINK' });
  await mediaService.image.uploadMediaFile('data:,x');

  // The s flag lets the dots run across the line breaks between the parts of the form.
  expect(requests[0]?.body).toMatch(/name="file"; filename="a.png".*pixels.*name="options".*\{"imageType":"LINK"\}/s);
  // Here the options are a JSON text inside the JSON body, hence the quoted braces.
  expect(requests[1]?.body).toBe('{"dataUri":"data:,x","options":"{}"}');
});

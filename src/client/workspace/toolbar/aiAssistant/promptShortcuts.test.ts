import { expect, it, vi } from 'vitest';
import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { http } from '#client/utils/services/http/http.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getCurrentBoardContentPrompt } from './boardContentPrompt.ts';
import { fetchAiAssistantShortcuts, getRootPromptShortcut } from './promptShortcuts.ts';

vi.mock('#client/utils/services/http/http.ts');

it('asks for the shortcuts anew after a failure', async () => {
  vi.useFakeTimers();
  const { dispatch, getState } = createBoardStore();
  const root = { id: 'root', children: [] };
  const answer = { status: 200, statusText: 'OK', headers: {}, config: { url: '' }, data: { prompt: root } };
  vi.mocked(http, { partial: true }).mockRejectedValueOnce(new Error('offline')).mockResolvedValue(answer);

  await dispatch(fetchAiAssistantShortcuts());
  vi.advanceTimersByTime(1);
  await dispatch(fetchAiAssistantShortcuts());
  expect(getRootPromptShortcut(getState())).toEqual(root);
  vi.useRealTimers();
});

it('tells the assistant the colours on the board', () => {
  const content = getColorSwatchContent('#ff8800', 'RGB');
  const location = onCanvas('board');
  const { dispatch } = createBoardStore({ id: 'swatch', elementType: 'COLOR_SWATCH', location, content });
  expect(dispatch(getCurrentBoardContentPrompt())).toMatch('hex: #ff8800');
});

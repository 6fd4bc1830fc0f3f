import { act, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { getTooltipContent } from '#client/components/tooltips/tooltipSelector.ts';
import { pwaAppInstalled } from '#client/platform/platformActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { validateAppVersion } from '#client/utils/versionService.ts';
import { versionUpdateAvailable } from '#client/version/versionActions.ts';
import { PlatformType } from '#common/platform/platformTypes.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { UpdateNotify } from '../UpdateNotify.tsx';
import { AppVersionPoll } from './PwaAppVersionPoll.tsx';
import { PwaAppVersionStatus } from './PwaAppVersionStatus.tsx';

vi.hoisted(() => Object.assign(globalThis, { __clientconf: { appVersion: '1.0.0' } }));
vi.mock('#client/utils/versionService.ts');

it('asks every half hour, also after a failure, until there is a newer page', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ask = vi.mocked(validateAppVersion);
  ask.mockResolvedValueOnce({ upToDate: true }).mockRejectedValueOnce(new Error('away'));
  ask.mockResolvedValue({ upToDate: false });
  renderWithStores(
    <>
      <AppVersionPoll />
      <PwaAppVersionStatus />
    </>,
  );
  const wait = (minutes: number) => act(() => vi.advanceTimersByTimeAsync(minutes * MINUTE));

  await wait(60);
  expect(screen.queryByText('Update available')).toBeNull();
  await wait(30);
  expect(screen.queryByText('Update available')).not.toBeNull();
  await wait(60);
  expect(ask).toHaveBeenCalledTimes(3);
});

it('tells a header that comes later of the update that is waiting', () => {
  const { store } = renderWithStores(
    <UpdateNotify />,
    pwaAppInstalled(PlatformType.linux),
    versionUpdateAvailable({ safe: true }),
  );
  expect(getTooltipContent(store.getState())?.text).toContain('ready to install');
});

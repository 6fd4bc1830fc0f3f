import { useCallback, useEffect, useRef, useState } from 'react';
import { getHttpError } from '../utils/services/http/httpErrorDetail.ts';

type Load<Data> = () => Promise<Data>;

/**
 * Loads when shown and whenever `load` is another function. Only the latest request counts, and what an earlier
 * `load` gave is never shown for the present one. `reload` keeps the data in view until the new answer is there.
 */
export function useAdminData<Data>(load: Load<Data>) {
  const [answer, setAnswer] = useState<{ load: Load<Data>; data?: Data; error?: string }>();
  const latestRequest = useRef(0);

  const reload = useCallback(async () => {
    const request = ++latestRequest.current;
    const outcome = await load().then(
      (data) => ({ data }),
      (error) => ({ error: getHttpError(error) }),
    );
    if (request === latestRequest.current) setAnswer({ load, ...outcome });
  }, [load]);

  useEffect(() => void reload(), [reload]);

  const current = answer?.load === load ? answer : undefined;
  return { data: current?.data, error: current?.error, loading: !current, reload };
}

/** An action that staff set off themselves. `run` never rejects: a failure ends the busy state and becomes `error`. */
export function useAdminAction() {
  const [state, setState] = useState<{ busy?: boolean; done?: boolean; error?: string }>({});

  const run = useCallback(async (action: () => Promise<unknown>) => {
    setState({ busy: true });
    try {
      await action();
      setState({ done: true });
    } catch (error) {
      setState({ error: getHttpError(error) });
    }
  }, []);

  return { ...state, run };
}

/** A list that grows page by page, and starts again when `loadPage` is another function. */
export function useAdminPages<Item>(loadPage: (loaded: Item[]) => Promise<Item[]>, pageSize: number) {
  const first = useAdminData(useCallback(() => loadPage([]), [loadPage]));
  const [later, setLater] = useState<{ after: Item[]; pages: Item[][] }>();
  const { busy, error, run } = useAdminAction();

  const firstPage = first.data;
  const laterPages = later && later.after === firstPage ? later.pages : [];
  const pages = firstPage ? [firstPage, ...laterPages] : [];
  const items = pages.flat();

  const fetchMore = () =>
    run(async () => firstPage && setLater({ after: firstPage, pages: [...laterPages, await loadPage(items)] }));

  return {
    items,
    hasMore: (pages.at(-1)?.length ?? 0) >= pageSize,
    fetching: first.loading || !!busy,
    error: first.error ?? error,
    fetchMore,
    reload: first.reload,
  };
}

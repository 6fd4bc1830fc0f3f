import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { getHttpError } from '../utils/services/http/httpErrorDetail.ts';

/**
 * Loads when shown and whenever the arguments are others. Only the latest request counts, and what was loaded for earlier
 * arguments is never shown for the present ones. `reload` keeps the data in view until the new answer is there.
 */
export function useAdminData<Args extends unknown[], Data>(load: (...args: Args) => Promise<Data>, ...args: Args) {
  const subject = JSON.stringify(args);
  const [answer, setAnswer] = useState<{ subject: string; data?: Data; error?: string }>();
  const latestRequest = useRef(0);

  async function reload() {
    const request = ++latestRequest.current;
    const outcome = await load(...args).then(
      (data) => ({ data }),
      (error) => ({ error: getHttpError(error) }),
    );
    if (request === latestRequest.current) setAnswer({ subject, ...outcome });
  }

  const loadSubject = useEffectEvent((_subject: string) => void reload());
  useEffect(() => loadSubject(subject), [subject]);

  const current = answer?.subject === subject ? answer : undefined;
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

/** A list that grows page by page, and starts again when the arguments are others. */
export function useAdminPages<Args extends unknown[], Item>(
  loadPage: (loaded: Item[], ...args: Args) => Promise<Item[]>,
  pageSize: number,
  ...args: Args
) {
  const first = useAdminData((...each: Args) => loadPage([], ...each), ...args);
  const [later, setLater] = useState<{ after: Item[]; pages: Item[][] }>();
  const { busy, error, run } = useAdminAction();

  const firstPage = first.data;
  const laterPages = later && later.after === firstPage ? later.pages : [];
  const pages = firstPage ? [firstPage, ...laterPages] : [];
  const items = pages.flat();

  const fetchMore = () =>
    run(
      async () => firstPage && setLater({ after: firstPage, pages: [...laterPages, await loadPage(items, ...args)] }),
    );

  return {
    items,
    hasMore: (pages.at(-1)?.length ?? 0) >= pageSize,
    fetching: first.loading || !!busy,
    error: first.error ?? error,
    fetchMore,
    reload: first.reload,
  };
}

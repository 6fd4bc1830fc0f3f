import { http } from '../utils/services/http/http.ts';

/** Whether the service answers at all. Never rejects. */
export const checkAppServerConnection = () =>
  http<{ success?: boolean } | undefined>({ url: 'ping' }).then(
    ({ data }) => Boolean(data?.success),
    () => false,
  );

/**
 * Keeps the messages for whoever signs out from whoever uses this browser next. It needs no connection, without which the
 * service does not hear of a sign-out.
 */
export async function endPushSubscription() {
  const worker = await navigator.serviceWorker?.getRegistration();
  const subscription = await worker?.pushManager?.getSubscription();
  await subscription?.unsubscribe();
}

/** Answers whether the promise was fulfilled in time; its rejection is passed on. */
export async function finishesWithin(milliseconds: number, promise: Promise<unknown>) {
  const timeUp = Promise.withResolvers<boolean>();
  const timer = setTimeout(timeUp.resolve, milliseconds, false);
  try {
    return await Promise.race([promise.then(() => true), timeUp.promise]);
  } finally {
    clearTimeout(timer);
  }
}

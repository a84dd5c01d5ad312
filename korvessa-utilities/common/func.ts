const MOST_CHECKS = 100;

/** Asks again and again until the answer is yes; gives up after 100 times no. */
export const checkUntil = (isDone: () => boolean, interval: number): Promise<void> =>
  new Promise((resolve, reject) => {
    let checks = 0;
    const timer = setInterval(() => {
      try {
        if (isDone()) {
          clearInterval(timer);
          resolve();
        } else if (++checks === MOST_CHECKS) {
          clearInterval(timer);
          reject("retry count exceeded");
        }
      } catch (error) {
        clearInterval(timer);
        reject(error);
      }
    }, interval);
  });

/**
 * Remembers a function's results by a key, the first argument unless a key function is given. With a time to
 * live, in milliseconds, a result is forgotten after it.
 */
export function memoizeByTtl<This, Given extends unknown[], Result>(
  call: (this: This, ...given: Given) => Result,
  keyOf: (...given: Given) => unknown = (...given) => given[0],
  ttl?: number,
): (this: This, ...given: Given) => Result {
  const results = new Map<unknown, { result: Result }>();
  return function (...given) {
    const key = keyOf(...given);
    const known = results.get(key);
    if (known) return known.result;
    const result = call.apply(this, given);
    results.set(key, { result });
    if (ttl !== undefined) {
      const timer: unknown = setTimeout(() => results.delete(key), ttl);
      letEnd(timer);
    }
    return result;
  };
}

/** On the server a waiting timer would keep a process alive that is otherwise done. */
function letEnd(timer: unknown): void {
  if (typeof timer === "object" && timer !== null && "unref" in timer && typeof timer.unref === "function")
    timer.unref();
}

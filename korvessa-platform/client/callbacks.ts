/**
 * Calls somebody's callback, if there is one. What it throws is reported and goes no further: the connection
 * has other messages to deliver, and on the server an error at this place would end the process.
 */
export function reportErrorsOf<Arguments extends unknown[]>(
  callback: ((...args: Arguments) => void) | undefined,
  ...args: Arguments
): void {
  try {
    callback?.(...args);
  } catch (error) {
    console.error("Exception in a callback of the connection:", error);
  }
}

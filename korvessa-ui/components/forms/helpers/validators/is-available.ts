import { call } from "korvessa-utilities/lib/ddp/call";

/** Asks the server whether a value is still free. What is taken fails with the form's errors. */
export const isAvailable = (method: string, terms: object, errors: object): Promise<void> =>
  new Promise((resolve, reject) => {
    call(
      method,
      terms,
      (error, isFree) => {
        if (error) reject(error);
        // Forms take errors in the shape of their values.
        else if (isFree === false) reject(errors);
        else resolve();
      },
      undefined,
      { isRead: true },
    );
  });

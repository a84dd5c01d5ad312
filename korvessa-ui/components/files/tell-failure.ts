import { showFailed } from "korvessa-ui/notifications/notices";

/** Says why something could not be done to a file. */
export const tellFailure = (done: Promise<unknown>): void => {
  done.catch((reason: unknown) =>
    showFailed(typeof reason === "string" ? reason : "This did not work. Please try again."),
  );
};

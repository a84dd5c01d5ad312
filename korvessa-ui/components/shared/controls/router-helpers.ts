import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { objectToString } from "korvessa-utilities/common/url/query-string-helper";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

/** Answers a click's handler that opens the form for a private meeting with somebody. */
export const handleNewMeeting =
  (appRouter: Pick<AppRouter, "push">, recipientId: string, backAfterSubmit = false) =>
  (): void => {
    const state = objectToString({ recipientId, ...(backAfterSubmit && { backAfterSubmit: 1 }) });
    appRouter.push(`/${APP_PATHS.PRIVATE_MEETING}#/?${state}`);
  };

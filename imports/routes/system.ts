import { Redirect } from "imports/routes/redirect";
import type { Route } from "korvessa-ui/router/routes";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

/** Takes a member into another community. */
export const system: readonly Route[] = [
  {
    path: `${APP_PATHS.REDIRECT}/:communityId(/:destinationRoute)`,
    systemPageType: "REGISTRATION",
    component: Redirect,
  },
];

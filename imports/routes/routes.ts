import { accountSettings } from "imports/routes/account-settings";
import { campaigns } from "imports/routes/campaigns";
import { login } from "imports/routes/login";
import { logout } from "imports/routes/logout";
import { meetings } from "imports/routes/meetings";
import { myAgenda } from "imports/routes/my-agenda";
import { organizationSettingsRoutes } from "imports/routes/organization-settings";
import { organizations } from "imports/routes/organizations";
import { people } from "imports/routes/people";
import { privateMessages } from "imports/routes/private-messages";
import { recoverPassword } from "imports/routes/recover-password";
import { registration } from "imports/routes/registration";
import { RendererPage } from "imports/routes/renderer-page";
import { scannerRoutes } from "imports/routes/scanner";
import { signUp } from "imports/routes/sign-up";
import { surveyInstances } from "imports/routes/survey-instances";
import { system } from "imports/routes/system";
import { systemCheck } from "imports/routes/system-check";
import { tradeShowOrganizations } from "imports/routes/trade-show-organizations";
import type { Route } from "korvessa-ui/router/routes";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

/** Every address of the attendee app. The first route that fits a whole path shows its page. */
export const routes: readonly Route[] = [
  ...system,
  { path: APP_PATHS.HOME, isIndex: true, component: RendererPage },
  {
    component: RendererPage,
    routes: [
      ...people,
      ...login,
      ...signUp,
      ...recoverPassword,
      ...meetings,
      ...privateMessages,
      ...myAgenda,
      ...organizations,
      ...accountSettings,
      ...organizationSettingsRoutes,
      ...registration,
      ...logout,
      ...campaigns,
      ...scannerRoutes,
      ...surveyInstances,
      ...systemCheck,
      ...tradeShowOrganizations,
      { path: "*", component: RendererPage },
    ],
  },
];

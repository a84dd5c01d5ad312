/*
 * Puts the route table inside the providers that pages rely on and hands the result to the app's
 * router wrapper. The router, the history context and the log of visited paths share one history
 * object, so a move made through it reaches them all. Table and store are given to the wrapper as
 * well, and the table there has to be the one that the inner router draws from.
 */
import { routes } from "imports/routes/routes";
import { ZendeskProvider } from "imports/routes/zendesk-provider";
import store, { history } from "imports/ui/store";
import { Logger } from "korvessa-logs/index";
import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { GeneralFullPage } from "korvessa-ui/components/shared/errors/general-full-page";
import { EnhancedRouter } from "korvessa-ui/components/shared/enhanced-router";
import { ErrorCatcher } from "korvessa-ui/composers/with-error-catcher/with-error-catcher";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { CommunityContextProvider } from "korvessa-ui/contexts/community";
import { DateTimeLocaleProvider } from "korvessa-ui/contexts/date-time-locale";
import { HistoryContext } from "korvessa-ui/contexts/history";
import { ScopeProvider } from "korvessa-ui/contexts/scope";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { AUTH_TOKEN_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { Suspense, useEffect } from "korvessa-vendor/react";

/**
 * Built once outside the component, as it depends on neither props nor state.
 */
const FAILED = (
  <GeneralFullPage
    message={
      <>
        Load the page again, or go <a href="/">home</a>.
      </>
    }
  />
);

function Router() {
  logAppInitialization("router.render");
  // The listener's own unsubscribe function is returned as the effect's cleanup, and the empty
  // dependency list keeps it to one listener for each mount. The user id is read at every move, so
  // the log names whoever is signed in at that time.
  useEffect(
    () => history.listen(({ pathname }) => Logger.info(`path: ${pathname}, userId: ${nonreactive(userId)}`)),
    [],
  );
  // The nesting decides what survives a failure. The error catcher sits inside the providers, so a
  // page that throws is replaced by the message while language, community and scope stay in place;
  // an error in a provider passes it by. Suspense is outermost and covers whatever suspends in the
  // providers or in a lazily loaded page that has no nearer boundary.
  return (
    <Suspense fallback={<Delayed />}>
      <ScopeProvider>
        <CustomIntlProvider>
          <CommunityContextProvider>
            <DateTimeLocaleProvider>
              <ZendeskProvider>
                <HistoryContext value={history}>
                  <ErrorCatcher name="The page" fallback={FAILED}>
                    <EnhancedRouter history={history} routes={routes} />
                  </ErrorCatcher>
                </HistoryContext>
              </ZendeskProvider>
            </DateTimeLocaleProvider>
          </CommunityContextProvider>
        </CustomIntlProvider>
      </ScopeProvider>
    </Suspense>
  );
}

/** The pages of the attendee app, with all that they need around them. A login token never gets into the history. */
export const ShellRouter = withAppRouter({
  routes,
  store,
  options: { excludeFromQueryParams: [AUTH_TOKEN_QUERY_PARAM_NAME] },
})(Router);

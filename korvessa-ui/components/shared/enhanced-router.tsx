import type { SynchronisedHistory } from "korvessa-ui/router/history";
import { findRoute, parseRoutes } from "korvessa-ui/router/routes";
import type { MatchedRoute, Route } from "korvessa-ui/router/routes";
import { startTransition, useEffect, useMemo, useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{ history: SynchronisedHistory; routes: readonly Route[] }>;

const drawBranch = ({ branch, params }: MatchedRoute, pathname: string): ReactNode =>
  branch.reduceRight<ReactNode>(
    (inner, { component: Page, path: _path, isIndex: _isIndex, routes: _routes, ...properties }) =>
      Page ? (
        <Page {...properties} pathname={pathname} routeParams={params}>
          {inner}
        </Page>
      ) : (
        inner
      ),
    null,
  );

/**
 * Draws the page of the current address inside the pages around it. The page before stays until the code of the next
 * one is there; then the window goes to the top.
 */
export function EnhancedRouter({ history, routes }: Props) {
  const table = useMemo(() => parseRoutes(routes), [routes]);
  const [location, setLocation] = useState(history.location);
  useEffect(() => {
    const follow = (next: typeof location): void => startTransition(() => setLocation(next));
    follow(history.location);
    return history.listen(follow);
  }, [history]);
  useEffect(() => {
    window.scrollTo(0, 0);
  }, [location]);

  const found = useMemo(() => findRoute(table, location.pathname), [table, location]);
  return found && drawBranch(found, location.pathname);
}

import { NextPageContext } from "korvessa-ui/contexts/next-page";
import { useWindowsPlace } from "korvessa-ui/hooks/use-windows-place";
import type { SynchronisedHistory } from "korvessa-ui/router/history";
import type { RouterLocation } from "korvessa-ui/router/location";
import { findRoute, parseRoutes } from "korvessa-ui/router/routes";
import type { MatchedRoute, Route } from "korvessa-ui/router/routes";
import { useEffect, useMemo, useRef, useState, useTransition } from "korvessa-vendor/react";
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

/** Whether a page stays as it is: what has changed behind "#" belongs to those of its parts that read it. */
const staysAt = (shown: RouterLocation, next: RouterLocation): boolean =>
  next === shown ||
  (next.pathname === shown.pathname &&
    next.search === shown.search &&
    // Who follows a link to the very page on which they are wants to begin again.
    !(next.action === "PUSH" && next.hash === ""));

/**
 * Draws the page of the current address inside the pages around it. The page before stays until the code of the next
 * one is there, and knows that it waits for it.
 */
export function EnhancedRouter({ history, routes }: Props) {
  const table = useMemo(() => parseRoutes(routes), [routes]);
  const [location, setLocation] = useState(history.location);
  const [isWaiting, startTransition] = useTransition();
  const latestRef = useRef(location);
  useEffect(() => {
    const follow = (next: RouterLocation): void => {
      if (staysAt(latestRef.current, next)) return;
      latestRef.current = next;
      startTransition(() => setLocation(next));
    };
    follow(history.location);
    return history.listen(follow);
  }, [history, startTransition]);
  useWindowsPlace(location);

  const page = useMemo(() => {
    const found = findRoute(table, location.pathname);
    return found && drawBranch(found, location.pathname);
  }, [table, location]);
  return <NextPageContext value={isWaiting}>{page}</NextPageContext>;
}

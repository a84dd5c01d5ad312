/*
 * Matches the path held in the store against the router's routes and returns the parameters of the
 * route found, matching again when either of the two changes.
 */
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { findRoute } from "korvessa-ui/router/routes";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { StoreState } from "korvessa-ui/store-state";
import { useMemo } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

/**
 * One shared object, so a path without a match yields the same reference at each render.
 */
const NONE: RouteParams = {};

/** The parameters of the present address, also after going to another one. */
export function useRouteParams(): RouteParams {
  const routes = useAppRouter()?.routes;
  const pathname = useSelector(({ routing }: StoreState) => routing.locationBeforeTransitions?.pathname);
  return useMemo(
    () => (routes && pathname !== undefined && findRoute(routes, pathname)?.params) || NONE,
    [routes, pathname],
  );
}

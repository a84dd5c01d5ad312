import type { RouteProps } from "korvessa-ui/containers/helpers/container";
import { isFields } from "korvessa-platform/ejson";

/** A value that the parent gives, else the one in the page's address. */
export function getFromRouteParamsOrProps(props: object, name: string): unknown {
  const given: RouteProps & Readonly<Record<string, unknown>> = { ...props };
  const inAddress = isFields(given.routeParams) ? given.routeParams[name] : undefined;
  return given[name] || inAddress;
}

/** The same for an id. */
export function getIdFromRouteParamsOrProps(props: object, name: string): string | undefined {
  const id = getFromRouteParamsOrProps(props, name);
  return typeof id === "string" && id !== "" ? id : undefined;
}

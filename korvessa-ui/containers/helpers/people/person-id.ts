/*
 * Settles which id stands for the person: the first non-empty one of personId, the route and
 * resourceId.
 */
import type { RouteProps } from "korvessa-ui/containers/helpers/container";

type Id = string | null | undefined;

export const PERSON_PROPS = ["personId", "resourceId"] as const;

/** Whom a page is about. */
export const findPersonId = ({
  personId,
  routeParams,
  resourceId,
}: RouteProps & Readonly<{ personId?: Id; resourceId?: Id }>): Id =>
  personId || routeParams?.["personId"] || resourceId;

import { type AutoValueContext, type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany } from "korvessa-schema/utils/associations";
import { isInterpolatedRoute } from "korvessa-utilities/common/routes";

/** A path whose segments may be parameters: "/people/:personId". */
export const ROUTE_PATTERN = /^[:/\w.!%-]*$/;

/**
 * Parameters that follow each other directly become one group: visitors' paths are tested against the
 * expression, and several groups side by side would try every way to part a path between them.
 */
const PARAMETERS = /(?::[\w.!%-]+)+/g;

function expressionOf(route: string): string {
  const path = route.replace(/^\//, "");
  const matching = isInterpolatedRoute(path) ? path.replace(PARAMETERS, String.raw`([\w.!%-]*)`) : path;
  return String.raw`^\/?${matching}\/?$`;
}

/** Follows the route; nobody can set it to anything else. */
function deriveExpression({ field, unset }: AutoValueContext): string | undefined {
  const route = field("route").value;
  if (typeof route === "string") return expressionOf(route);
  unset();
  return undefined;
}

/** The path under which one or more sites show a page. */
const pageRouteSchema = schema(
  {
    pageId: Id,
    route: { type: String, optional: true, defaultValue: "/", regEx: ROUTE_PATTERN },
    name: { type: String, optional: true },
    /** Matches the paths of requests that the route serves. */
    regexRoute: { type: String, autoValue: deriveExpression },
  },
  "everyone",
)
  .extend(hasMany("sites", { idField: "siteIds" }))
  .extend(timestamps)
  .extend(communityOwned());

export type PageRoute = DocumentOf<typeof pageRouteSchema>;

export default pageRouteSchema;

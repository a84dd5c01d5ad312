import { type FieldContext, Id, schema } from "korvessa-platform/schema/schema";
import { ROUTE_TYPES, type RouteType } from "korvessa-utilities/constants/routes";

/** Empties a target that the route's type doesn't use. */
const emptyFor =
  (type: RouteType) =>
  ({ value, sibling }: FieldContext): null | undefined =>
    value && sibling("type").value === type ? null : undefined;

/** Where a link leads: to a page of the community, with the record that it shows, or to any address. */
const route = schema({
  type: {
    type: String,
    optional: true,
    defaultValue: ROUTE_TYPES.ROUTE,
    allowedValues: [ROUTE_TYPES.ROUTE, ROUTE_TYPES.CUSTOM_URL],
  },
  pageRouteId: { ...Id, optional: true, autoValue: emptyFor(ROUTE_TYPES.CUSTOM_URL) },
  customUrl: { type: String, optional: true, autoValue: emptyFor(ROUTE_TYPES.ROUTE) },
  entityId: { ...Id, optional: true },
});

export default route;

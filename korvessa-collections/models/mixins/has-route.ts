import type { ClassOf } from "korvessa-collections/helpers/mix";
import type PageRoute from "korvessa-collections/models/page-route";
import { createRoutableItem, type RoutableItem } from "korvessa-collections/models/routable-item";
import { memberOf } from "korvessa-utilities/common/operation";
import { isFields } from "korvessa-platform/ejson";

/**
 * Records that lead somewhere. Each operation takes the name of the field with the route, for those with several: the
 * compiler knows which fields the record has.
 */
const hasRoute =
  () =>
  <Base extends ClassOf<object>>(base: Base) =>
    class HasRoute extends base {
      getRoute(field?: keyof this & string): RoutableItem {
        const route = memberOf(this, field ?? "route");
        return createRoutableItem({ ...(isFields(route) && route), originalReference: this });
      }

      getPageRoute(field?: keyof this & string): PageRoute | undefined {
        return this.getRoute(field).getPageRoute();
      }

      getPath(field?: keyof this & string): string | undefined {
        return this.getRoute(field).getPath();
      }

      getTargetPageId(field?: keyof this & string): string | undefined {
        return this.getRoute(field).getTargetPageId();
      }
    };

export default hasRoute;

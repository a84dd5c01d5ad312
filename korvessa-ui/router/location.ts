import { withoutLastSlash } from "korvessa-utilities/common/routes";
import { parse } from "korvessa-vendor/query-string";
import type { Location, Update } from "korvessa-vendor/history";

export type QueryParams = Readonly<Record<string, unknown>>;

/** An address within the application, as the store keeps it. */
export type RouterLocation = Readonly<
  Pick<Location, "pathname" | "search" | "key" | "state"> & {
    /** How the browser came here. */
    action: Update["action"];
    query: QueryParams;
  }
> & {
  /** The state of the page's lists and maps; it may change while the page stays. */
  hash: string;
};

export const toRouterLocation = ({ location, action }: Update): RouterLocation => ({
  ...location,
  pathname: withoutLastSlash(location.pathname),
  action,
  query: { ...parse(location.search) },
});

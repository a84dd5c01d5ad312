import { RendererPage } from "imports/routes/renderer-page";
import type { Route } from "korvessa-ui/router/routes";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";

/** A route to the community's page of a type. Routes inside it show their page as its content. */
export const page = (
  path: string,
  systemPageType: SystemPageType,
  more: Pick<Route, "active" | "routes"> = {},
): Route => ({ path, systemPageType, component: RendererPage, ...more });

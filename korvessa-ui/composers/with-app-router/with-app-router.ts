import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { AppRouterConfig } from "korvessa-ui/composers/with-app-router/app-router";
import { adds } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";

declare global {
  /** The page's router. */
  var appRouter: AppRouter | undefined;
}

/**
 * The page's router. Whoever asks first, which is the application around all pages, makes it; without a page each
 * one who asks gets their own.
 */
function getAppRouter(config: AppRouterConfig): AppRouter {
  if (typeof window === "undefined") return AppRouter.create(config);
  window.appRouter ??= AppRouter.create(config);
  return window.appRouter;
}

/** Adds the page's router. */
export function withAppRouter(config: AppRouterConfig = {}): Composer<{ appRouter: AppRouter }> {
  const get = () => getAppRouter(config);
  const compose = adds("withAppRouter", () => ({ appRouter: get() }));
  return (view) => Object.assign(compose(view), { getAppRouter: get });
}

export default withAppRouter;

import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type {} from "korvessa-ui/composers/with-app-router/with-app-router";

/** The page's router; nothing before the application around all pages has made it. */
export const useAppRouter = (): AppRouter | undefined => globalThis.appRouter;

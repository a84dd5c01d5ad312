/*
 * Gives a component the way back from a detour. The stored path comes from the store and is used
 * up by the first return, after which the root path counts. The steps are in order: the last one
 * needs the router, the path and `clearReturnTo` from those before it.
 */
import { clearReturnTo } from "korvessa-ui/composers/return-to-aware/actions";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Options<Props> = Readonly<{
  /** Where to go when nobody has stored a path. */
  rootPath?: string | ((props: Props) => string | undefined);
  /** Opens the path in the state in which the user has last seen the root path. */
  keepQueryHistory?: boolean;
}>;

type Given = Readonly<{
  appRouter: AppRouter;
  returnTo: string | undefined;
  clearReturnTo: () => unknown;
  onReturnTo?: () => void;
}>;

/** Adds `onReturnTo`, which leads back from a detour such as a form. */
export const returnToAware = <Props extends object = object>({
  rootPath,
  keepQueryHistory = false,
}: Options<Props> = {}) =>
  compose(
    withAppRouter(),
    withReduxConnect(({ returnTo }: StoreState) => ({ returnTo: returnTo.get("returnTo") })),
    adds("returnToAware", ({ dispatch }: Readonly<{ dispatch: (action: object) => unknown }>) => ({
      clearReturnTo: () => dispatch(clearReturnTo()),
    })),
    adds("returnToAware", (props: Props & Given) => {
      const root = typeof rootPath === "function" ? rootPath(props) : rootPath;
      const goTo = (path: string): unknown =>
        props.appRouter.push((builder) => {
          // Without the history the address becomes just the path.
          if (!keepQueryHistory) return builder.reset(path).value;
          // If the root was last seen at "/people#/?skip=60", its hash query brings back skip 60.
          // A root that was never visited adds nothing.
          const last = root ? builder.getLastMatchedEntry(root) : undefined;
          return builder.reset(path, { keepQuery: false }).updateQuery(last?.hashQuery ?? {}).value;
        });
      const onReturnTo = (): void => {
        // The stored path goes before the root and is cleared once used. With neither, nothing
        // happens.
        if (props.returnTo) {
          goTo(props.returnTo);
          props.clearReturnTo();
        } else if (root) goTo(root);
      };
      // A handler from the parent replaces this one.
      return { onReturnTo: props.onReturnTo ?? onReturnTo };
    }),
  );

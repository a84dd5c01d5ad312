import { startElementQueries } from "korvessa-ui/util/element-queries";
import { getDisplayName } from "korvessa-vendor/composers";
import { once } from "korvessa-vendor/lodash";
import { useLayoutEffect } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Options = Readonly<{
  /** Starts after what is running now. */
  defer?: boolean;
  /** Starts with every instance, not only with the first. */
  rebuildPerInstance?: boolean;
}>;

/** Makes style rules work that depend on the width of the component's elements. */
export const withElementQueries = ({ defer = false, rebuildPerInstance = false }: Options = {}) => {
  const newInitialiser = () =>
    once(() => (defer ? void setTimeout(startElementQueries, 0) : startElementQueries()));

  return <Props extends object>(View: ComponentType<Props>): ComponentType<Props> => {
    let shared = newInitialiser();
    const WithElementQueries = (props: Props) => {
      // Elements are measured before they are seen, so that nothing jumps.
      useLayoutEffect(() => {
        const initialise = rebuildPerInstance ? newInitialiser() : shared;
        initialise();
        return () => {
          if (initialise === shared) shared = newInitialiser();
        };
      }, []);
      return <View {...props} />;
    };
    WithElementQueries.displayName = `withElementQueries(${getDisplayName(View)})`;
    return WithElementQueries;
  };
};

export default withElementQueries;

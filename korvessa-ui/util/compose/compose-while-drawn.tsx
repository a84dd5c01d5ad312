import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { ComposeOptions, OnData } from "korvessa-ui/util/compose/compose-defaults";
import type { Mapper } from "korvessa-ui/util/compose/compose-with-tracker";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getDisplayName } from "korvessa-vendor/composers";
import { useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type AnyProps = Readonly<Record<string, unknown>>;

/** What a mapper delivers before it ends. */
function deliveryOf(mapper: Mapper<object, AnyProps>, props: AnyProps, environment: ComposeOptions) {
  let delivered: object | undefined;
  const onData: OnData<object> = (error, data) => {
    if (error) throw error;
    delivered = data ?? {};
  };
  mapper.call(null, props, onData, environment);
  return delivered;
}

/**
 * `composeWithTracker` for a mapper that only reads what the browser already has: it runs while the container is
 * drawn, so the view is there in the same step, however many containers lie around it. A mapper that subscribes, or
 * that delivers later, needs `composeWithTracker`.
 */
export function composeWhileDrawn<Added extends object, Needed extends object = object>(
  reactiveMapper: Mapper<Added, Needed>,
  options?: Readonly<{ propsToWatch?: readonly (keyof Needed & string)[] }>,
  composeOptions?: ComposeOptions,
): Composer<Added, Needed>;
export function composeWhileDrawn(
  reactiveMapper: Mapper<object, AnyProps>,
  { propsToWatch }: Readonly<{ propsToWatch?: readonly string[] }> = {},
  composeOptions: ComposeOptions = {},
) {
  const { composerName = "composeWhileDrawn" } = composeOptions;
  return (View: ComponentType<AnyProps>): ComponentType<AnyProps> => {
    const Container = (props: AnyProps) => {
      // Data that have gone for a moment leave the view as it is.
      const [last] = useState<{ delivery?: object | undefined }>({});
      const delivery = useTracker(
        () => (last.delivery = deliveryOf(reactiveMapper, props, composeOptions) ?? last.delivery),
        propsToWatch?.map((name) => props[name]),
      );
      return delivery ? <View {...props} {...delivery} /> : null;
    };
    Container.displayName = `${composerName}(${getDisplayName(View)})`;
    return Container;
  };
}

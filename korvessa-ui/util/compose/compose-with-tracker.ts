import { currentComputation } from "korvessa-platform/reactivity/computation";
import { composeDefaults } from "korvessa-ui/util/compose/compose-defaults";
import type { ComposeOptions, OnData, WatchOptions } from "korvessa-ui/util/compose/compose-defaults";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { tracker } from "korvessa-utilities/ui/komposer-loaders/tracker";

export type { OnData } from "korvessa-ui/util/compose/compose-defaults";

/**
 * Reads reactive sources (documents, subscriptions, the connection) and delivers what the view needs of them. It
 * runs again when one of them changes. As long as it has delivered nothing, the view is not rendered. A function
 * that it answers is called at the end.
 */
export type Mapper<Added, Needed> = (
  this: Readonly<{ _unmounted?: boolean }> | null | undefined,
  props: Needed,
  onData: OnData<Added>,
  environment: ComposeOptions,
) => unknown;

/** A mapper may ask for a collection whose code is still on the way: it runs again when that has arrived. */
const waitingForCode = <Added extends object, Needed>(mapper: Mapper<Added, Needed>): Mapper<Added, Needed> =>
  function (props, onData, environment) {
    try {
      return mapper.call(this, props, onData, environment);
    } catch (thrown) {
      if (!(thrown instanceof Promise)) throw thrown;
      const computation = currentComputation();
      thrown.then(() => computation?.invalidate(), onData);
      return undefined;
    }
  };

/** The composer from which containers are made; the compiler learns what it adds from the type of `onData`. */
export const composeWithTracker = <Added extends object, Needed extends object = object>(
  reactiveMapper: Mapper<Added, Needed>,
  options?: WatchOptions<Needed>,
  composeOptions: ComposeOptions = {},
): Composer<Added, Needed> =>
  composeDefaults(composeOptions)(
    tracker<Needed, Added, ComposeOptions>(waitingForCode(reactiveMapper)),
    options,
  );

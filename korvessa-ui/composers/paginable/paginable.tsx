import { PaginableList } from "korvessa-ui/composers/paginable/list";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { DEFAULTS } from "korvessa-ui/composers/paginable/options";
import type {
  AnyOptions,
  Behavior,
  ListState,
  PaginableOptions,
  Props,
} from "korvessa-ui/composers/paginable/options";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getDisplayName } from "korvessa-vendor/composers";
import type { ComponentType } from "korvessa-vendor/react";

/**
 * Lets a list of many pages grow in both directions as its reader scrolls, or show one page in the place of the other.
 * The view gets the items of the pages that are shown, and a manager with which it draws them.
 */
export function paginable<
  const Total extends string,
  const Custom extends string = never,
  Own extends Readonly<Record<string, Behavior<never>>> = Readonly<Record<never, never>>,
  Needed extends object = object,
>(
  options: PaginableOptions<Total, Custom, Own, Needed>,
): Composer<Readonly<{ PaginableManager: Manager<Custom, Own> }>, ListState<Total> & Needed>;
export function paginable(options: AnyOptions) {
  const settings = { ...DEFAULTS, ...options };
  return (View: ComponentType<Props>): ComponentType<Props> => {
    const Paginable = (given: Props) => <PaginableList settings={settings} View={View} given={given} />;
    Paginable.displayName = `paginable(${getDisplayName(View)})`;
    return Paginable;
  };
}

export default paginable;

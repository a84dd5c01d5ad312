import type { Props } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { mapProps } from "korvessa-vendor/composers";
import { omit, pick } from "korvessa-vendor/lodash";

/** Keeps from a view what only its container needs. */
export function withoutProps(...names: readonly string[]): Composer<object>;
export function withoutProps(...names: readonly string[]) {
  return mapProps((props: Props) => omit(props, names));
}

/** Hands a view nothing but these. */
export function onlyProps(...names: readonly string[]): Composer<object>;
export function onlyProps(...names: readonly string[]) {
  return mapProps((props: Props) => pick(props, names));
}

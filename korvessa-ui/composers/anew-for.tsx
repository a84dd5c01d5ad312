import type { Composer } from "korvessa-ui/util/compose/composer";
import { memberOf } from "korvessa-utilities/common/operation";
import { getDisplayName } from "korvessa-vendor/composers";
import type { ComponentType } from "korvessa-vendor/react";

/**
 * Begins anew when the property names another record. Pages of one kind keep their components: without this a control
 * would act on the last record until the next one has come, and keep what was typed about it.
 */
export function anewFor(propName: string): Composer<object>;
export function anewFor(propName: string) {
  return (View: ComponentType<object>): ComponentType<object> => {
    const Anew = (props: object) => <View key={String(memberOf(props, propName))} {...props} />;
    Anew.displayName = `anewFor(${getDisplayName(View)})`;
    return Anew;
  };
}

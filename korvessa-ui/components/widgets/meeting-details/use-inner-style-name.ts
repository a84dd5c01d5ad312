import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useCallback } from "korvessa-vendor/react";

/** The parts by which a list would be a widget of its own. */
const OF_WIDGETS: readonly unknown[] = ["section", "container"];

/** Lets what is also a widget of its own stand inside this one, as its part of that name. */
export const useInnerStyleName = (styleName: StyleName, name: string): StyleName =>
  useCallback<StyleName>(
    (part, ...classNames) => styleName(OF_WIDGETS.includes(part) ? name : part, ...classNames),
    [styleName, name],
  );

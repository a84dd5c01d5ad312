import * as displays from "korvessa-ui/components/shared/attributes/components";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";
import type { ComponentType } from "korvessa-vendor/react";

export { getField } from "korvessa-ui/components/shared/attributes/get-field";

const DISPLAYS: ReadonlyMap<string, ComponentType<DisplayProps>> = new Map(Object.entries(displays));

/** What shows an attribute of this type; nothing for whole numbers and dates. */
export const getComponent = ({ type }: Readonly<{ type: string }>): ComponentType<DisplayProps> | undefined =>
  DISPLAYS.get(type);

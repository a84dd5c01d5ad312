/*
 * Wraps the group of attributes in a styled container and passes its remaining props through
 * unchanged.
 */
import { AttributesGroup } from "korvessa-ui/components/attributes-group/attributes-group";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The styleName is named separately because it is used twice, for the container and for the group
 * inside.
 */
type Props = ComponentProps<typeof AttributesGroup> & Readonly<{ styleName: StyleName }>;

/** What the organisation has told about itself in the community's own fields. */
export const Attributes = styleNames()(({ styleName, ...group }: Props) => (
  <div {...styleName("attributesGroup")}>
    <AttributesGroup {...group} styleName={styleName} />
  </div>
));

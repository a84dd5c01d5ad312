import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";
import { getComponent } from "korvessa-ui/components/shared/attributes/helpers";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { ATTRIBUTE_TYPE_STRING } from "korvessa-utilities/constants/attribute-types";

type Props = Omit<DisplayProps, "value" | "name" | "filled"> & Readonly<{ attributeValue?: unknown }>;

/** What a record holds in a field that its community has added, as the type of the field has it. */
const AttributeComponents = withElementQueries({ rebuildPerInstance: true })(({
  attribute,
  attributeValue,
  ...rest
}: Props) => {
  const Display = getComponent({ type: attribute?.type ?? ATTRIBUTE_TYPE_STRING });
  if (!Display) return <span>[no component found]</span>;
  return (
    <Display
      {...rest}
      attribute={attribute}
      value={attributeValue}
      name={attribute?.label}
      filled={attribute?.isLabelFilled}
    />
  );
});

export default AttributeComponents;

/*
 * Shows a text attribute: `toText` prepares the value, and `DisplayBlock` frames it under a `kind`
 * that callers cannot override.
 */
import { DisplayBlock, toText } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";

export const String = ({ value, ...rest }: DisplayProps) => (
  <DisplayBlock {...rest} kind="widget-attribute_string">
    {toText(value)}
  </DisplayBlock>
);

export default String;

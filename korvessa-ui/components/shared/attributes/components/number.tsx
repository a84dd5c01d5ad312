/*
 * Shows a number attribute as text: `toText` turns the value into text, and `DisplayBlock` frames
 * it under a fixed `kind`.
 */
import { DisplayBlock, toText } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";

export const Number = ({ value, ...rest }: DisplayProps) => (
  <DisplayBlock {...rest} kind="widget-attribute_number">
    {toText(value)}
  </DisplayBlock>
);

export default Number;

/*
 * Shows a telephone number as a `tel:` link inside the common display block.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { DisplayBlock, toText } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";

export const PhoneNumber = ({ value, ...rest }: DisplayProps) => {
  // One text serves as both address and label. When it is empty no link is drawn, since a bare
  // `tel:` would lead nowhere.
  const number = toText(value);
  return (
    <DisplayBlock {...rest} kind="widget-attribute_string">
      {number && <AppLink to={`tel:${number}`}>{number}</AppLink>}
    </DisplayBlock>
  );
};

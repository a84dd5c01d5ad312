import { DisplayBlock } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";

/** Says nothing without its title, so that always stands there. */
export const Boolean = ({ value, name, className }: DisplayProps) => (
  <DisplayBlock kind="inline widget-attribute_boolean" name={name} className={className} displayTitle>
    <span>{value ? "Yes" : "No"}</span>
  </DisplayBlock>
);

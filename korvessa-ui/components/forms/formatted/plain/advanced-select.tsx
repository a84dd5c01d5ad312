/*
 * Draws the advanced select without a Label, so className goes to the select itself unless input
 * brings its own.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";

export const PlainAdvancedSelect = adapter<AdvancedSelectProps>(({ className, input }) => (
  <AdvancedSelect className={className} {...input} />
));

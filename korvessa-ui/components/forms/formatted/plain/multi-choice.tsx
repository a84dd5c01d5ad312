/*
 * Draws a multiple choice without a Label around it.
 */
import { MultiChoice as MultiChoiceField } from "korvessa-ui/components/forms/fields/multi-choice";
import type { MultiChoiceProps } from "korvessa-ui/components/forms/fields/multi-choice";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";

/**
 * What the adapter gives in rest wins over input.
 */
export const MultiChoice = adapter<MultiChoiceProps>(({ input, meta, ...rest }) => (
  <MultiChoiceField {...input} {...rest} meta={meta} />
));

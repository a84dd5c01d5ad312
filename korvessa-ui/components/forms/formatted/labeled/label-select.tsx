import { LabelSelect as LabelSelectField } from "korvessa-ui/components/forms/fields/label-select/label-select";
import type { LabelSelectProps } from "korvessa-ui/components/forms/fields/label-select/label-select";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";

/** The picker has a label of its own. */
export const LabelSelect = adapter<LabelSelectProps>(({ input }) => <LabelSelectField {...input} />);

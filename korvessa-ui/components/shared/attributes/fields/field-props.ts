import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import type { WidgetConfig } from "korvessa-utilities/common/style-setting";
import type { ReactNode } from "korvessa-vendor/react";

/** What each edit field of an attribute gets, whatever its type. */
export type AttributeFieldProps = Readonly<{
  /** Where the form keeps the value. */
  name: string;
  label?: string | undefined;
  helpText?: ReactNode;
  className?: string | undefined;
  validate?: ((value: unknown, all: object) => unknown) | undefined;
  /** Further properties of the control. Each control takes those that it knows. */
  field?: object | undefined;
  attributeId?: string | undefined;
  labelSetId?: string | undefined;
  allowMultiple?: boolean | undefined;
  optional?: boolean | undefined;
  isEnabledForCustomLabels?: boolean | undefined;
  suggestedLabelsIds?: readonly string[] | undefined;
  showPopularLabels?: boolean | undefined;
  showSuggestedLabels?: boolean | undefined;
  hideColorSelection?: boolean | undefined;
  isAdmin?: FormNotes["isAdmin"];
  /** The widget in which the value is shown. */
  widgetConfig?: WidgetConfig | undefined;
  change?: ((field: string, value: unknown) => void) | undefined;
}>;

import type { FormInput, FormMeta } from "korvessa-ui/components/forms/field";
import type { LabelProps } from "korvessa-ui/components/forms/formatted/labeled/label";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import type { StyleValues } from "korvessa-utilities/common/styles";
import { extendWithComposition } from "korvessa-utilities/common/objects";
import { getDisplayName } from "korvessa-vendor/composers";
import { pick } from "korvessa-vendor/lodash";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";

type Passed = Readonly<{
  /** Of the frame where the field has one, else of the control. */
  className?: string | undefined;
  /** Of the control where the frame takes the other. */
  compClassName?: string | undefined;
  disabled?: boolean | undefined;
  /** The name of an icon that stands after the control. */
  icon?: string | undefined;
  isNew?: boolean | undefined;
  alt?: string | undefined;
  placeholder?: string | undefined;
  settings?: StyleValues | undefined;
  captionLabel?: LabelProps | undefined;
  children?: ReactNode;
}>;

/** What a screen tells a field. */
export type AdapterProps<Control> = Passed &
  Pick<LabelProps, "helpText" | "hidden" | "WrapperComponent" | "showOnlyErrors"> &
  Readonly<{
    input?: FormInput;
    meta?: FormMeta;
    label?: string | LabelProps | undefined;
    /** Further properties of the control. */
    field?: Partial<Control> | undefined;
  }>;

/** What the component gets that draws the field. */
export type AdaptedProps<Control> = Passed &
  Readonly<{ name?: string | undefined; label: LabelProps; input: Control & FormNotes; meta?: FormMeta }>;

const PASSED = [
  "className",
  "compClassName",
  "disabled",
  "icon",
  "isNew",
  "alt",
  "placeholder",
  "settings",
] as const;

type Flags = Required<Pick<FormNotes, "isAdmin" | "isApp" | "isAppOrPreview" | "isAdminAndNotPreview">>;

/**
 * Makes a field out of a component that draws a control. What the form says of the field, and what the screen says of its
 * label and control, becomes one object for the label and one for the control.
 */
export function adapter<Control extends object>(
  View: ComponentType<AdaptedProps<Control>>,
): ComponentType<AdapterProps<Control>>;
export function adapter(View: ComponentType<AdaptedProps<object>>): ComponentType<AdapterProps<object>> {
  const Adapted = ({
    input,
    meta,
    label,
    field,
    helpText,
    hidden,
    WrapperComponent,
    showOnlyErrors,
    captionLabel = {},
    isAdmin,
    isApp,
    isAppOrPreview,
    isAdminAndNotPreview,
    children = "",
    ...rest
  }: AdapterProps<object> & Flags) => {
    const flags = { isAdmin, isApp, isAppOrPreview, isAdminAndNotPreview };
    const ofLabel = typeof label === "string" ? { labelText: label } : label;
    return (
      <View
        {...pick(rest, PASSED)}
        name={input?.name}
        captionLabel={captionLabel}
        label={{ ...meta, ...ofLabel, hidden, helpText, WrapperComponent, showOnlyErrors, ...flags }}
        input={extendWithComposition({ error: meta?.error }, input ?? {}, field ?? {}, flags)}
        meta={meta}
      >
        {children}
      </View>
    );
  };
  Adapted.displayName = `adapter(${getDisplayName(View)})`;
  return withAppContext(Adapted);
}

export default adapter;

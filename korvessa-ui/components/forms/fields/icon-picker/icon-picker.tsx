import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import { Suspense } from "korvessa-vendor/react";

const IconSelect = lazyPart(() => import("korvessa-ui/components/forms/fields/icon-picker/icon-select"));

export type IconPickerProps = Omit<AdvancedSelectProps, "options" | "optionRenderer" | "mode">;

/** Finds an icon of the icon font by its name. Its value is the icon's class, such as "fa-home". */
const IconPicker = (props: IconPickerProps) => (
  <Suspense fallback={<Pending className={props.className} style={props.style} />}>
    <IconSelect {...props} />
  </Suspense>
);

export default IconPicker;

import { settingsOverrides } from "korvessa-styles/styles/shared/admin-overrides";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { Checkbox as OrvaneCheckbox } from "korvessa-ui/components/orvane-ui/checkbox";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { omit, pick } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";

type BoxProps = ComponentProps<typeof OrvaneCheckbox>;

/** The control as the form sees it: its value is whether it is checked. */
type Props = Pick<BoxProps, "disabled" | "onBlur" | "onFocus" | "tooltip" | "data-cy"> &
  Readonly<{ value?: boolean | "" | null; onChange?: (isChecked: boolean) => void }>;

const CONTROL = ["disabled", "onBlur", "onFocus", "tooltip", "data-cy"] as const;

/** In an event the component kit has its colours; those of the admin site could not be read on a dark page. */
const USUAL_LOOK = isAdmin ? settingsOverrides : undefined;

/** The frame's caption is no name of the box: that is its own text. */
const Box = (props: BoxProps) => (
  <OrvaneCheckbox {...props} input={omit(useLabelling(), "aria-labelledby")} />
);

/** A checkbox with its text beside it. Above it there is room for a caption. */
export const LabeledCheckbox = adapter<Props>(
  ({ label, captionLabel, input, name, disabled, className, settings = USUAL_LOOK }) => (
    <Label
      {...omit(label, ["labelText", "children", "helpText"])}
      {...captionLabel}
      disabled={disabled}
      className={className}
    >
      <Box
        {...pick(input, CONTROL)}
        onChange={({ target }) => input.onChange?.(target.checked)}
        checked={Boolean(input.value)}
        name={name}
        disabled={disabled}
        text={label.labelText}
        helpText={label.helpText}
        className="checkbox"
        settings={settings}
      >
        {label.children}
      </Box>
    </Label>
  ),
);

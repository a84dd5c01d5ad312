/*
 * Draws the kit's checkbox in the look of a widget's settings, with an optional help text below.
 * The kit part is loaded lazily, and until it arrives the label stands alone in its place. Styling
 * goes through the same hook as the button's: the listed settings are picked, hashed into the
 * sheet's id and turned into rules, here aimed at the kit's own class names.
 */
import kit from "korvessa-styles/styles/kit";
import { HelpText, transition, wrapper } from "korvessa-ui/components/orvane-ui/parts";
import { useSettingsSheet } from "korvessa-ui/components/orvane-ui/use-settings-sheet";
import type { SettingsSheet } from "korvessa-ui/components/orvane-ui/use-settings-sheet";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { StyleValues } from "korvessa-utilities/common/styles";
import type { CheckboxProps } from "korvessa-vendor/antd";
import { Suspense, useId } from "korvessa-vendor/react";
import type { PropsWithChildren, ReactNode } from "korvessa-vendor/react";

const KitCheckbox = lazyPart(() => import("korvessa-ui/components/shared/kit/checkbox"));

/**
 * `reads` has to name whatever `styles` takes apart, since the hook passes on nothing else.
 */
const SHEET: SettingsSheet = {
  name: "checkbox",
  reads: ["fontSize", "fontFamily", "fontColor", "borderColor", "borderRadius", "activeBackgroundColor"],
  // The active colour marks the border on hover and when checked, but fills the box only when it
  // is checked and not disabled. The tick of a disabled box takes the font colour.
  styles({ fontSize, fontFamily, fontColor, borderColor, borderRadius, activeBackgroundColor }) {
    const text = { color: fontColor, fontFamily, fontSize };
    return {
      checkbox: {
        ...wrapper,
        ...text,
        userSelect: "none",
        [`& ${kit.checkboxRow}`]: { ...text, transition },
        [`& ${kit.checkboxLabel}`]: text,
        [`& ${kit.checkboxRow} ${kit.checkbox}`]: { borderColor, borderRadius, transition },
        [`& ${kit.checkboxRow}:hover ${kit.checkbox}, & ${kit.checkboxRow} ${kit.checkedCheckbox}`]: {
          borderColor: activeBackgroundColor,
        },
        [`& ${kit.checkboxRow} ${kit.checkedCheckbox}:not(${kit.disabledCheckbox})`]: {
          backgroundColor: activeBackgroundColor,
        },
        [`& ${kit.checkboxRow} ${kit.disabledCheckbox}::after`]: { borderColor: fontColor },
      },
    };
  },
};

/**
 * These go to the kit's checkbox untouched, through `rest`.
 */
type KitProps = Pick<
  CheckboxProps,
  "checked" | "disabled" | "name" | "onChange" | "onClick" | "onFocus" | "onBlur"
>;

type Props = PropsWithChildren<
  KitProps &
    Readonly<{
      settings?: StyleValues | undefined;
      /** What a form gives its field; it goes before the other properties. */
      input?: CheckboxProps | undefined;
      /** The label; without it the children are. */
      text?: ReactNode;
      tooltip?: string | undefined;
      helpText?: ReactNode;
      className?: string | undefined;
      "data-cy"?: string | undefined;
    }>
>;

/** A checkbox that looks as a widget's settings say, wherever it stands. */
export function Checkbox({
  settings = {},
  input,
  text,
  tooltip,
  helpText,
  className,
  children,
  ...rest
}: Props) {
  const css = useSettingsSheet(SHEET, settings);
  const helpId = useId();
  // Only null or undefined gives way to the children; an empty text counts as a label and hides
  // them.
  const label = text ?? children;
  // The order of the spreads sets who wins: own properties, then the link to the help text, then
  // `input`. Handlers are replaced, not combined, so with `onChange` given both ways only the
  // form's is called.
  return (
    <div {...css("checkbox", className)}>
      <div title={tooltip}>
        <Suspense fallback={label}>
          <KitCheckbox {...rest} {...(helpText ? { "aria-describedby": helpId } : {})} {...input}>
            {label}
          </KitCheckbox>
        </Suspense>
      </div>
      {helpText && (
        <HelpText id={helpId} disabled={rest.disabled}>
          {helpText}
        </HelpText>
      )}
    </div>
  );
}

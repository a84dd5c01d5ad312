/*
 * Draws a button whose look comes from a widget's settings. The sheet description names the
 * settings it reads and turns them into rules, and the shared hook builds the sheet's id from a
 * hash of those values, so buttons that agree in them share one sheet. Being disabled or loading
 * is expressed by classes on the wrapper and by ARIA attributes, not by the native `disabled`
 * attribute, so clicks still reach `onClick`.
 */
import { url } from "korvessa-styles/styles/utils/url";
import { HelpText, transition, wrapper } from "korvessa-ui/components/orvane-ui/parts";
import { useSettingsSheet } from "korvessa-ui/components/orvane-ui/use-settings-sheet";
import type { SettingsSheet } from "korvessa-ui/components/orvane-ui/use-settings-sheet";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleValues } from "korvessa-utilities/common/styles";
import { useId } from "korvessa-vendor/react";
import type { MouseEvent, PropsWithChildren, ReactNode } from "korvessa-vendor/react";

/**
 * The hook hands `styles` nothing but the settings listed in `reads`. A setting used below but not
 * listed would arrive undefined, and would not count towards the sheet's id either.
 */
const SHEET: SettingsSheet = {
  name: "button",
  reads: [
    "buttonBackgroundColor",
    "buttonBackgroundImage",
    "buttonBorderRadius",
    "buttonFontFamily",
    "buttonFontSize",
    "buttonLineHeight",
    "buttonHeight",
    "buttonColor",
    "buttonBorderWidth",
    "buttonBorderStyle",
    "buttonBorderColor",
  ],
  // The border is joined from the parts that are set: 2px, solid and red give "2px solid red".
  // With no part set, the empty text becomes undefined, so no border is declared at all.
  styles: (settings) => ({
    button: {
      ...wrapper,
      "& button": {
        display: "inline-flex",
        alignItems: "center",
        justifyContent: "center",
        gap: "0.5em",
        padding: "0.5em 1.2em",
        cursor: "pointer",
        transition,
        backgroundColor: settings.buttonBackgroundColor,
        backgroundImage: url(settings.buttonBackgroundImage),
        border:
          [settings.buttonBorderWidth, settings.buttonBorderStyle, settings.buttonBorderColor]
            .filter(Boolean)
            .join(" ") || undefined,
        borderRadius: settings.buttonBorderRadius,
        color: settings.buttonColor,
        fontFamily: settings.buttonFontFamily,
        fontSize: settings.buttonFontSize,
        height: settings.buttonHeight,
        lineHeight: settings.buttonLineHeight,
      },
    },
  }),
};

type Props = PropsWithChildren<
  Readonly<{
    settings?: StyleValues | undefined;
    /**
     * Stands before the children; if both are given, both are shown.
     */
    text?: ReactNode;
    /** The classes of a font icon. */
    icon?: string | undefined;
    onClick?: ((event: MouseEvent) => void) | undefined;
    tooltip?: string | undefined;
    /** Like `loading`, this is only shown: whoever must not act has to say so in `onClick`. */
    disabled?: boolean | undefined;
    loading?: boolean | undefined;
    helpText?: ReactNode;
    className?: string | undefined;
    "data-cy"?: string | undefined;
  }>
>;

/** A button that looks as a widget's settings say, wherever it stands. */
export function OrvaneButton({
  settings = {},
  text,
  icon,
  onClick,
  tooltip,
  disabled = false,
  loading = false,
  helpText,
  className,
  children,
  "data-cy": dataCy,
}: Props) {
  const css = useSettingsSheet(SHEET, settings);
  // Links the help text to the button for assistive technology. The link is left out when there is
  // no help text, as it would point to nothing.
  const helpId = useId();
  // The help text is a sibling of the button, inside the wrapper, which lets the dimming rule of
  // the wrapper pass over it.
  return (
    <div {...css("button", className, { disabled, loading })}>
      <button
        type="button"
        title={tooltip}
        data-cy={dataCy}
        aria-disabled={disabled}
        aria-busy={loading}
        aria-describedby={helpText ? helpId : undefined}
        onClick={onClick}
      >
        {icon && <Icon name={icon} />}
        {text && <span>{text}</span>}
        {children}
      </button>
      {helpText && (
        <HelpText id={helpId} disabled={disabled}>
          {helpText}
        </HelpText>
      )}
    </div>
  );
}

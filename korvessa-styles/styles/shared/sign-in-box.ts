import { backgroundOf, contentWidthOf, marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import standardButton from "korvessa-styles/styles/shared/button";
import standardForms from "korvessa-styles/styles/shared/forms";
import standardHeading from "korvessa-styles/styles/shared/heading";
import standardLink from "korvessa-styles/styles/shared/link";
import type { Parts, Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** The sheets of which the boxes for signing in and for passwords are composed. */
export type SignInSheets = {
  button: SheetWith<"button">;
  forms: Rule;
  link: SheetWith<"link">;
  heading: Rule;
};

/** The colour that people have set for this very widget, else a faint shade of its text. */
export const ownOrTint = (
  { settings, userSettings }: Pick<StyleContext, "settings" | "userSettings">,
  key: "backgroundColor" | "borderColor",
  opacity: number,
): string => userSettings[key] ?? rgba(settings.fontColor, opacity);

export const signInSection = (context: StyleContext): Rule => ({
  position: "relative",
  width: context.settings.widgetWidth,
  minHeight: "300px",
  color: smartColor(context),
  fontFamily: context.settings.fontFamily,
  fontSize: context.settings.fontSize,
});

/** The box with its title and its form. What stands in the class `beside` has the same frame. */
export function signInContainer(
  context: StyleContext,
  parts: Parts<Partial<SignInSheets>>,
  beside: string,
): Rule {
  const { settings } = parts;
  const { borderRadius, borderStyle, borderWidth } = settings;
  return {
    extend: parts.forms ?? standardForms(context),
    position: "relative",
    height: "auto",
    padding: "0 10px",
    ...(parts.heading ?? standardHeading(context)),
    [`& .sign-in-form, & .sign-in-title, & ${beside}`]: {
      boxSizing: "border-box",
      ...paddingOf(settings),
      ...marginOf(settings),
      ...contentWidthOf(settings),
      borderRadius,
      borderStyle,
      borderWidth,
    },
    "& .sign-in-form": {
      ...backgroundOf(settings),
      marginTop: 0,
      backgroundColor: ownOrTint(parts, "backgroundColor", 0.05),
    },
    "& .sign-in-title": {
      marginTop: 40,
      border: "none",
      fontSize: settings.subheadingFontSize,
      textAlign: "center",
      overflowWrap: "anywhere",
    },
    "& .label-edit": { display: "none" },
    "& .sign-in-forgotten": { margin: "var(--space-4) 0 0", textAlign: "center" },
    "& .sign-in-callout a": { fontWeight: "600" },
    "& .sign-in-button": { extend: (parts.button ?? standardButton(context)).button, marginTop: 10 },
    "& a:not(.button, .sign-in-button)": { extend: (parts.link ?? standardLink(context)).link },
    "& .event-name": {
      margin: "var(--space-7) 0 0",
      fontFamily: settings.headingFontFamily,
      fontSize: settings.headingFontSize,
      fontWeight: "700",
      lineHeight: "1.2",
      textAlign: "center",
      "& a": { color: "inherit", font: "inherit", textDecoration: "none" },
      "& + .sign-in-title": { marginTop: "var(--space-4)" },
    },
  };
}

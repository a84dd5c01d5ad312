import { backgroundOf, contentWidthOf, marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import { colorsOn } from "korvessa-styles/styles/look";
import standardButton from "korvessa-styles/styles/shared/button";
import standardForms from "korvessa-styles/styles/shared/forms";
import standardHeading from "korvessa-styles/styles/shared/heading";
import standardLink from "korvessa-styles/styles/shared/link";
import type { Parts, Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { omit } from "korvessa-vendor/lodash";
import { rgba } from "korvessa-vendor/polished";

const LINKS = "& a:not(.button, .sign-in-button)";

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

/** The ground that people have set is that of the box. What stands beside it stands on what lies around the widget. */
function besideBox(context: StyleContext): StyleContext {
  const { settings, userSettings, inheritedSettings, userInheritedSettings } = context;
  const backgroundColor = userInheritedSettings.backgroundColor ?? inheritedSettings.backgroundColor;
  return {
    ...context,
    settings: { ...settings, backgroundColor },
    userSettings: omit(userSettings, "backgroundColor"),
  };
}

/** The box's own colours, where they may differ from those beside it. */
const inBox = (context: StyleContext): Rule =>
  context.userSettings.backgroundColor
    ? {
        ...colorsOn(context),
        ...standardHeading(context),
        color: smartColor(context),
        [LINKS]: { extend: standardLink(context).link },
      }
    : {};

export const signInSection = (context: StyleContext): Rule => ({
  position: "relative",
  width: context.settings.widgetWidth,
  minHeight: "300px",
  color: smartColor(besideBox(context)),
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
  const beyond = besideBox(context);
  return {
    extend: parts.forms ?? standardForms(context),
    position: "relative",
    height: "auto",
    padding: "0 10px",
    ...(parts.heading ?? standardHeading(beyond)),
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
      ...inBox(context),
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
    "& .sign-in-callout a": { fontWeight: "600", textDecoration: "underline" },
    "& .sign-in-button": { extend: (parts.button ?? standardButton(context)).button, marginTop: 10 },
    [LINKS]: { extend: (parts.link ?? standardLink(beyond)).link },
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

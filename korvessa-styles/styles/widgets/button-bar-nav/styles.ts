import { touchFeedback } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { url } from "korvessa-styles/styles/utils/url";
import { localSettings, smartColor } from "korvessa-styles/styles/utils/helpers";

/**
 * Values that a caller may have worked out already. The sides are looked up one by one, so a top
 * padding alone leaves the other three to the widget's settings.
 */
type Computed = {
  navBarBackground: string;
  navButtonBackground: string;
  buttonPaddingTop: string;
  buttonPaddingRight: string;
  buttonPaddingBottom: string;
  buttonPaddingLeft: string;
};

/** A bar of equal buttons along the lower edge of the screen. */
function buttonBarNav(context: StyleContext, parts: Parts<Computed> = context): SheetDefinition {
  const { settings, userSettings, userInheritedSettings, defaultSettings } = parts;
  // Skips inherited values, so a border or font size set for the surrounding group is not picked
  // up here.
  const own = (key: Parameters<typeof localSettings>[1]) => localSettings(parts, key);
  const barBackground =
    parts.navBarBackground ??
    userSettings.backgroundColor ??
    userInheritedSettings.backgroundColor ??
    defaultSettings.backgroundColor;
  // Buttons blend into the group around them unless they have a colour of their own.
  const buttonBackgroundColor =
    parts.navButtonBackground ??
    userSettings.buttonBackgroundColor ??
    userInheritedSettings.backgroundColor ??
    defaultSettings.buttonBackgroundColor;
  // Where people have chosen no text colour, one is picked that can be read on the button. With
  // white as settings.buttonColor the choice is between #404040 and white. A translucent button
  // background then needs an inherited backgroundColor behind it, or smartColor throws.
  const buttonColor = smartColor(parts, "buttonColor", {
    baseColor: buttonBackgroundColor,
    colorThemeSetting: settings.buttonColor,
  });
  const paddings = {
    buttonPaddingTop: parts.buttonPaddingTop ?? own("buttonPaddingTop"),
    buttonPaddingRight: parts.buttonPaddingRight ?? own("buttonPaddingRight"),
    buttonPaddingBottom: parts.buttonPaddingBottom ?? own("buttonPaddingBottom"),
    buttonPaddingLeft: parts.buttonPaddingLeft ?? own("buttonPaddingLeft"),
  };
  // Spread into both the section and the buttons, so the picture is drawn again on the buttons.
  // Only an image set on the widget itself counts, not one from the group or the type.
  const image = {
    backgroundImage: url(userSettings.backgroundImage),
    backgroundSize: own("backgroundSize"),
    backgroundRepeat: own("backgroundRepeat"),
  };
  // The list items need a minWidth of 0: a flex item otherwise does not shrink below its content,
  // and long names would push the bar wider instead of ending in an ellipsis. The section's lower
  // padding keeps the buttons clear of the strip that a device reserves at the screen's edge.
  return {
    "@global": { ".group-layout": {} },
    "@preview": { buttonBackgroundColor, buttonColor, ...paddings },
    section: {
      backgroundColor: barBackground,
      ...image,
      paddingBottom: "calc(env(safe-area-inset-bottom))",
    },
    container: {
      "& .nav-list": {
        display: "flex",
        margin: 0,
        padding: 0,
        lineHeight: "42px",
        listStyle: "none",
        "& li": { flex: "1 1", minWidth: 0, textAlign: "center" },
      },
      "& .nav-button": {
        ...touchFeedback(own("buttonColor"), 0.25),
        display: "flex",
        flexDirection: "column",
        alignItems: "center",
        justifyContent: "center",
        boxSizing: "border-box",
        width: "100%",
        height: 60,
        paddingTop: paddings.buttonPaddingTop,
        paddingRight: paddings.buttonPaddingRight,
        paddingBottom: paddings.buttonPaddingBottom,
        paddingLeft: paddings.buttonPaddingLeft,
        overflow: "hidden",
        backgroundColor: buttonBackgroundColor,
        ...image,
        borderWidth: own("buttonBorderWidth"),
        borderStyle: own("buttonBorderStyle"),
        borderColor: own("buttonBorderColor"),
        borderRadius: own("buttonBorderRadius"),
        color: buttonColor,
        fontFamily: own("buttonFontFamily"),
        fontSize: own("buttonFontSize"),
        fontWeight: settings.buttonFontWeight,
        textDecoration: "none",
      },
      "& .nav-icon": { height: 25, margin: 0, fontSize: 25, fontWeight: 300, lineHeight: "1" },
      "& .nav-img": {
        display: "block",
        width: own("imageWidth"),
        height: own("imageHeight"),
        maxWidth: "100%",
        maxHeight: "100%",
        objectFit: "contain",
      },
      "& .nav-name": {
        display: "block",
        position: "relative",
        zIndex: 1,
        maxWidth: "100%",
        marginTop: 8,
        overflow: "hidden",
        textOverflow: "ellipsis",
        lineHeight: own("buttonLineHeight"),
        letterSpacing: "0.1px",
        textTransform: "uppercase",
        whiteSpace: "nowrap",
      },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(buttonBarNav);

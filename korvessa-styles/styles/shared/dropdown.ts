/*
 * Styles a menu that opens below its trigger, and the entries in it. One text colour, worked out
 * for the menu's own ground, also feeds the focus ring, the thin outline and the tint of an active
 * entry, so these change together. The menu is placed absolutely at top 100%, so the element
 * around it must be positioned.
 */
import { fontFor } from "korvessa-styles/styles/building-blocks";
import { focusRing } from "korvessa-styles/styles/look";
import { buttonReset } from "korvessa-styles/styles/mixins";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** What opens under a link of the navigation or under the account's button, and its entries. */
export function dropdown(context: StyleContext): SheetWith<"dropdown" | "dropdownItem"> {
  const { settings } = context;
  const { dropdownBackgroundColor, dropdownColor } = settings;
  const color = smartColor(context, "dropdownColor", {
    baseColor: dropdownBackgroundColor,
    colorThemeSetting: dropdownColor,
  });
  // In an entry buttonReset comes first, because its padding of 0 must give way to the four
  // paddings from the settings. Its hover rule has another key than the one below, so both hold.
  // The outline of the menu takes no room, unlike its border.
  return {
    dropdown: {
      ...focusRing(color),
      position: "absolute",
      top: "100%",
      right: 0,
      zIndex: 200,
      boxSizing: "border-box",
      width: settings.dropdownWidth,
      minWidth: 180,
      height: settings.dropdownHeight,
      margin: 0,
      padding: 0,
      backgroundColor: dropdownBackgroundColor,
      borderWidth: settings.dropdownBorderWidth,
      borderStyle: settings.dropdownBorderStyle,
      borderColor: settings.dropdownBorderColor,
      borderRadius: settings.dropdownBorderRadius,
      boxShadow: `0 1px 6px 0 ${rgba(context.theme.colors.black, 0.2)}`,
      outline: `1px solid ${rgba(color, 0.15)}`,
      listStyle: "none",
    },
    dropdownItem: {
      ...buttonReset(),
      display: "block",
      boxSizing: "border-box",
      width: "100%",
      paddingTop: settings.dropdownPaddingTop,
      paddingRight: settings.dropdownPaddingRight,
      paddingBottom: settings.dropdownPaddingBottom,
      paddingLeft: settings.dropdownPaddingLeft,
      ...fontFor("dropdown", settings),
      color,
      textAlign: "left",
      textDecoration: "none",
      cursor: "pointer",
      "&:hover, &:focus-visible, &.m-active": { backgroundColor: rgba(color, 0.08) },
    },
  };
}

/*
 * Draws a layer fixed over the whole screen whose children stand in a centred column at its lower
 * end, together with the rows of its list and a trigger that borrows the button's look. Called
 * with the context alone, it uses that as its parts too; a caller's own parts replace the settings
 * and the button. Each selector hangs below a parent, so the result has to be spread into another
 * rule.
 */
import { focusRing } from "korvessa-styles/styles/look";
import { buttonReset } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import type { Parts, Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

const { black, white, text } = variables.colors;

/** A menu that rises from the bottom of the screen. */
function modalOverlayMenu(
  context: StyleContext,
  parts: Parts<{ button: SheetWith<"button"> }> = context,
): Rule {
  const { settings } = parts;
  // With 10 px of padding on each side a 360 px screen leaves rows of 340 px, a wide one stops at
  // 480 px. The list hides its overflow to round its corners, so the focus outline is drawn 4 px
  // inwards, where it is not cut off. The resets come before the other properties, which would
  // otherwise be overwritten.
  return {
    "& .modalOverlayMenu": {
      position: "fixed",
      inset: 0,
      zIndex: 199,
      display: "flex",
      flexDirection: "column",
      gap: 10,
      padding: "10px 10px 60px",
      overflowY: "auto",
      backgroundColor: rgba(black, 0.6),
      "&.m-hidden": { display: "none" },
      // On wide screens too it is as wide as a hand.
      "& > *": { flex: "none", alignSelf: "center", width: "min(100%, 480px)" },
      // It stands at the bottom, and can be scrolled where it is higher than the screen.
      "& > :first-child": { marginTop: "auto" },
    },
    "& .modalOverlayMenu_list": {
      margin: 0,
      padding: 0,
      borderRadius: settings.borderRadius,
      overflow: "hidden",
      listStyle: "none",
    },
    "& .modalOverlayMenu_item": {
      ...buttonReset(),
      ...focusRing(text),
      boxSizing: "border-box",
      display: "flex",
      alignItems: "center",
      justifyContent: "center",
      width: "100%",
      padding: 15,
      backgroundColor: white,
      color: text,
      fontFamily: settings.fontFamily,
      fontSize: 14,
      "&:focus-visible": { outlineOffset: -4 },
      "& strong": { fontWeight: "800" },
    },
    "& li:not(:last-child) .modalOverlayMenu_item, & .modalOverlayMenu_item:not(:last-child)": {
      borderBottom: `1px solid ${rgba(black, 0.15)}`,
    },
    "& .modalOverlayTrigger": {
      extend: (parts.button ?? button(context)).button,
      ...buttonReset(),
      order: 10,
      marginLeft: "auto",
      fontSize: 20,
    },
  };
}

export default modalOverlayMenu;

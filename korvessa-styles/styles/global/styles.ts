import { backgroundOf, fontOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import { customProperties, lookOf } from "korvessa-styles/styles/look";
import { extendStyles } from "korvessa-styles/styles/mixins";
import { animations, touchAnimation } from "korvessa-styles/styles/shared/animations";
import button from "korvessa-styles/styles/shared/button";
import { cards } from "korvessa-styles/styles/shared/cards";
import { flash } from "korvessa-styles/styles/shared/flash";
import forms from "korvessa-styles/styles/shared/forms";
import heading from "korvessa-styles/styles/shared/heading";
import { newMessage, newMessageModal } from "korvessa-styles/styles/shared/messages";
import { mjml } from "korvessa-styles/styles/shared/mjml";
import popover from "korvessa-styles/styles/shared/popover";
import { printOnly } from "korvessa-styles/styles/shared/print";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** The page's own look, and that of what is drawn outside of every widget: notices, popovers, modals. */
export function wrapper(context: StyleContext): SheetDefinition {
  const { settings } = context;
  const { "@global": aroundCards, ...cardRules } = cards(context);
  return {
    "@global": {
      ":root": customProperties(lookOf(context)),
      // No stronger than a widget's own rules, which stand in a later sheet.
      ":where(body)": { extend: [heading(context), forms(context)] },
      ".button": button(context).button,
      ...extendStyles(aroundCards, {
        ".group-layout": { ...backgroundOf(settings), ...fontOf(settings), color: smartColor(context) },
      }),
      ...extendStyles(flash(context), { [kit.notice]: cardRules }),
      [kit.popover]: popover(context).popover,
      // On a dark page no shadow is seen.
      [`${kit.selectMenu}, ${kit.pickerMenu}, ${kit.message}`]: { outline: "1px solid var(--line)" },
      // Long words would run out of them.
      [`${kit.message} ${kit.messageText}`]: { overflowWrap: "anywhere" },
      // Where the window is low, as above a phone's keyboard, all of it is for the dialog.
      [kit.modal]: { top: "clamp(8px, 20vh - 60px, 100px)" },
      // A finger between "yes" and "no" needs as much room as elsewhere.
      [kit.modalAnswer]: { minHeight: "var(--touch)" },
      // Long names are cut off there, not by the window's edge.
      [kit.selectMenu]: { maxWidth: "calc(100vw - 30px)" },
      // Where nothing can be chosen, it says what to type.
      [kit.selectHint]: { color: "var(--ink)" },
      // While the menu is open, what was chosen is as quiet as a placeholder, and no quieter.
      [kit.openSelectValue]: { opacity: 0.82 },
      // The tabs that have no room go on in a menu, with their whole names.
      [`${kit.tabsMenu} li`]: {
        maxWidth: "calc(100vw - 60px)",
        "& > :first-child": { whiteSpace: "normal" },
      },
      // The kit draws no ring around stars, and that of tabs where the bar cuts it off.
      [`${kit.rate}:focus-visible`]: { outline: "var(--focus)", outlineOffset: 4 },
      [`${kit.tabs} ${kit.tab} ${kit.tabText}${kit.tabText}:focus-visible`]: { outlineOffset: -2 },
      [`${kit.pickerPanel} th`]: { textAlign: "center" },
      // Side by side, the times would lie beyond a phone's edge.
      ...(context.isMobile && {
        [kit.pickerDateAndTime]: { flexDirection: "column", [`& ${kit.pickerTimes}`]: { maxHeight: 132 } },
      }),
      ".popover-actions_list": {
        margin: 0,
        padding: 0,
        listStyle: "none",
        // A finger needs not meet the words: the whole line is what can be chosen, in the text's colour as in all menus.
        "& li, & li > a, & li > button": { minHeight: "calc(var(--touch) - 8px)" },
        "& li": { display: "grid", alignItems: "center" },
        "& li > a, & li > button": { display: "flex", alignItems: "center" },
        "& a, & button": { color: "inherit" },
      },
      body: { extend: [newMessage(context), newMessageModal(context)] },
      ...mjml(),
      ...printOnly(),
      ...touchAnimation(),
    },
    ...animations(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(wrapper);

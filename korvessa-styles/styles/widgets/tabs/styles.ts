import { borderOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import { child } from "korvessa-styles/styles/mixins";
import standardTabs from "korvessa-styles/styles/shared/tabs";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";

/** What stands in it has no more than its height, also where that is only limited: percentages would not see that. */
const column: Rule = { display: "flex", flexDirection: "column" };

/** Groups of widgets of which one is seen at a time. The border goes around all of them, not around the widget. */
function tabs(context: StyleContext, parts: Parts<{ tab: Rule }> = context): SheetDefinition {
  const { settings } = parts;
  const { section, container } = group(context);
  return {
    "@global": { ".group-layout": {} },
    section: { ...section, borderStyle: "none", borderWidth: "0", borderColor: "unset" },
    container: {
      extend: [container, parts.tab ?? standardTabs(context)],
      ...heightsOf(settings),
      ...borderOf(settings),
      ...column,
      boxSizing: "border-box",
      [`& > ${kit.tabs}`]: {
        flex: "1 1 auto",
        width: "100%",
        minHeight: 0,
        [`& > ${kit.tabsBar}`]: {
          margin: 0,
          textAlign: "left",
          // The titles begin where texts do. Room around the list would be missing when it is scrolled to its end.
          [`& ${kit.tabsList}`]: { paddingInline: 15 },
        },
        [`& > ${kit.tabsBodyHolder}, & > * > ${kit.tabsBody}`]: { display: "flex", width: "100%" },
        [`& > ${kit.tabsBodyHolder}`]: { paddingTop: "var(--space-4)" },
        [`& > * > * > ${kit.activeTabPane}`]: {
          ...column,
          width: "100%",
          ...child("> .section", { width: "100%", maxHeight: "100%", overflow: "auto", borderRadius: 0 }),
        },
      },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(tabs);

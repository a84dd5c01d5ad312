import { child, maxWidth, minWidth } from "korvessa-styles/styles/mixins";
import type { Rule, SheetWith } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

const { mobile, tablet, desktop } = variables.mediaSizes;

const inPeopleWidgets = (rules: Rule): Rule => ({ "& .widget-people": rules });

/** What stands in a sheet's "@global" under ".group-layout". */
export const personListGlobalStyles = (): Rule => ({
  ...maxWidth(mobile, inPeopleWidgets(child(".item", { flexBasis: "100%" }))),
  ...maxWidth(
    tablet,
    inPeopleWidgets({
      ...child(".container", { padding: 0 }),
      ...child(".item", { minWidth: "100%", marginBottom: "1em" }),
    }),
  ),
  ...minWidth(desktop, inPeopleWidgets(child(".item", { minWidth: "33.333%" }))),
});

/** A list of people, two in a row. */
export const personListStyles = (): SheetWith<"list" | "item"> => ({
  list: { display: "flex", flexWrap: "wrap", margin: 0, padding: 0, listStyle: "none" },
  item: {
    boxSizing: "border-box",
    flex: "0 1 100px",
    minWidth: "50%",
    marginBottom: 25,
    "&:only-child": { minWidth: "100%" },
  },
});

/** A list of people that belong to a text: their pictures stand before their names, one below the other on a phone. */
export const peopleInText = (): Rule => ({
  ...child(".list", {
    ...personListStyles().list,
    display: "grid",
    gridTemplateColumns: "repeat(auto-fill, minmax(min(240px, 100%), 1fr))",
    gap: "var(--space-4)",
  }),
  ...child(".item", { minWidth: 0 }),
  ...child(".person", {
    "--photo": "60px",
    flexDirection: "row",
    gap: "var(--space-3)",
    textAlign: "left",
    // The pictures of a row stand in one line, however long a name is.
    ...child(".personPhoto", { alignSelf: "start" }),
    "& .ribbons": { justifyContent: "start" },
  }),
});

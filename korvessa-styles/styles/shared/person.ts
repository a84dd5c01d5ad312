import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

type Part = "person" | "personPhoto" | "personInfo" | "personName" | "personText" | "personStatus";

/** The tile of one person, as far as it follows the widget's settings. How it is laid out stands in base/cards.css. */
const person = ({ settings }: Pick<StyleContext, "settings">): SheetWith<Part> => ({
  person: { color: "inherit" },
  personPhoto: { borderRadius: settings.portraitShape ?? "50%" },
  personInfo: {},
  personName: {},
  personText: {},
  personStatus: {},
});

export default person;

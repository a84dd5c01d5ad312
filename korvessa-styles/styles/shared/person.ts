import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { child } from "korvessa-styles/styles/mixins";

/** From the smallest to the largest: the photo's edge in pixels. They are those of the photo sizes that views choose. */
const PHOTOS = { "m-xsmall": 40, "m-small": 60, "m-medium": 100, "m-large": 150, "m-xlarge": 200 };

type Part = "person" | "personPhoto" | "personInfo" | "personName" | "personText" | "personStatus";

/** The tile of one person. */
export const person = ({ settings }: Pick<StyleContext, "settings">): SheetWith<Part> => ({
  person: {
    display: "flex",
    flexDirection: "column",
    alignItems: "center",
    gap: 10,
    color: "inherit",
    textAlign: "center",
    textDecoration: "none",
    "&.m-left, &.m-xsmall": { flexDirection: "row", textAlign: "left" },
    ...Object.fromEntries(
      Object.entries(PHOTOS).flatMap(([size, edge]) =>
        Object.entries(child(".personPhoto", { width: edge, height: edge })).map(([selector, rule]) => [
          selector.replace("&", `&.${size}`),
          rule,
        ]),
      ),
    ),
  },
  personPhoto: {
    flex: "none",
    width: PHOTOS["m-medium"],
    height: PHOTOS["m-medium"],
    borderRadius: settings.portraitShape,
    objectFit: "cover",
  },
  personInfo: { minWidth: 0, overflowWrap: "anywhere" },
  personName: { fontWeight: "600" },
  personText: { fontSize: calc(`${settings.fontSize} - 1`), opacity: 0.8 },
  personStatus: { fontSize: calc(`${settings.fontSize} - 2`) },
});

export default person;

import { SizesContext } from "korvessa-ui/contexts/sizes";
import { adds } from "korvessa-ui/util/compose/composer";
import { useContext } from "korvessa-vendor/react";

/** Adds the functions that tell how large the page's fixed parts are. */
export const withSizes = adds("withSizes", () => useContext(SizesContext));

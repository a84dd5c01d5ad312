import { schema } from "korvessa-platform/schema/schema";
import { color } from "korvessa-schema/types/helpers/attribute-types";
import { text } from "korvessa-schema/types/optional";

const colour = color({ options: { optional: true } });

/** What an administrator changes of the colours and fonts of a preset theme; the rest stays the preset's. */
export const ThemeSchema = schema({
  colors: {
    type: schema({ primary: colour, secondary: colour, backgroundColor: colour, fontColor: colour }),
    optional: true,
  },
  fonts: { type: schema({ heading: text, regular: text }), optional: true },
});

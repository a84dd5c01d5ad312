import { schema } from "korvessa-schema/schema";
import { color } from "korvessa-schema/types/helpers/attribute-types";

const colour = color({ options: { optional: true } });
const text = { type: String, optional: true } as const;

/** What an administrator changes of the colours and fonts of a preset theme; the rest stays the preset's. */
export const ThemeSchema = schema({
  colors: {
    type: schema({ primary: colour, secondary: colour, backgroundColor: colour, fontColor: colour }),
    optional: true,
  },
  fonts: { type: schema({ heading: text, regular: text }), optional: true },
});

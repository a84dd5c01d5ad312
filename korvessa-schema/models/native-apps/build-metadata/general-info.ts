import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** How the stores present the app. */
const generalInfoSchema = schema({
  companyName: text,
  /** Pages tell people which app to look for. */
  appName: { ...text, readers: "everyone" },
  appDescription: text,
  appKeywords: text,
  appAuthor: text,
  appEmail: text,
});

export default generalInfoSchema;

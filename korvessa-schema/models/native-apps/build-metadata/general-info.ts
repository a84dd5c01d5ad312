import { schema } from "korvessa-schema/schema";

const text = { type: String, optional: true } as const;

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

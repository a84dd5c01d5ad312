import { Id, schema } from "korvessa-schema/schema";

const text = { type: String, optional: true } as const;

/** What a notification shows of the campaign that it announces. */
const campaignData = schema({
  campaignId: Id,
  campaignRunLogId: Id,
  title: String,
  content: String,
  image: text,
  icon: text,
  /** On the button. */
  ctaLabel: text,
});

export default campaignData;

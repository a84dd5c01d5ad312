import { Id, schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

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

import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** The text of notifications, push messages and bulletins. */
const shortFormContent = schema({
  subject: text,
  content: String,
  /** On the button. */
  ctaLabel: text,
  notificationIcon: text,
});

export default shortFormContent;

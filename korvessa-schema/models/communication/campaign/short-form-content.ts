import { schema } from "korvessa-schema/schema";

const text = { type: String, optional: true } as const;

/** The text of notifications, push messages and bulletins. */
const shortFormContent = schema({
  subject: text,
  content: String,
  /** On the button. */
  ctaLabel: text,
  notificationIcon: text,
});

export default shortFormContent;

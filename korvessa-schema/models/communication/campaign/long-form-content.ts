import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { CONTENT_TYPE } from "korvessa-utilities/constants/communication/content-type";
import { valuesOf } from "korvessa-utilities/constants/table";

/** The text of an e-mail, which is kept in each format that somebody has used. */
const longFormContent = schema({
  subject: String,
  /** The format that is sent. */
  useContent: { ...text, allowedValues: valuesOf(CONTENT_TYPE) },
  content: text,
  mjmlContent: text,
  htmlContent: text,
});

export default longFormContent;

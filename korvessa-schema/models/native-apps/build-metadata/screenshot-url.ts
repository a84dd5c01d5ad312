/*
 * Describes one entry of `screenshotUrls`, in which all three strings are required.
 */
import { schema } from "korvessa-platform/schema/schema";

const screenshotUrlSchema = schema({ _id: String, name: String, url: String });

export default screenshotUrlSchema;

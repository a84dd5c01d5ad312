/*
 * Describes one entry of `screenshots`: an image and the device it belongs to. A given platform or
 * device name must come from its list.
 */
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { DEVICES } from "korvessa-utilities/constants/native-apps/devices";
import { valuesOf } from "korvessa-utilities/constants/table";

const screenshotSchema = schema({
  platform: { ...text, allowedValues: ["ios", "android"] },
  deviceName: { ...text, allowedValues: valuesOf(DEVICES) },
  imageName: text,
  imageUrl: text,
});

export default screenshotSchema;

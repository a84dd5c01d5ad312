/*
 * Image fields that banner and generic list items merge into themselves.
 */
import { schema } from "korvessa-platform/schema/schema";

export const ListItemImageSchema = schema({
  imageName: { type: String, optional: true },
  imageUrl: { type: String, optional: true },
});

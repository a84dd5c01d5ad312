import { schema } from "korvessa-schema/schema";

export const ListItemImageSchema = schema({
  imageName: { type: String, optional: true },
  imageUrl: { type: String, optional: true },
});

/*
 * Takes the stored file schema without its community and makes both the name and the address
 * compulsory.
 */
import fileSchema from "korvessa-schema/models/file";
import { change } from "korvessa-platform/schema/schema";

export const fileFormSchema = change(fileSchema.omit("communityId"), {
  name: { optional: false },
  url: { optional: false, label: "File" },
});

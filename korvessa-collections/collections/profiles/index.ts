export { ProfilesAttributesCollection as Attributes } from "korvessa-collections/collections/profiles/attributes";

export { createUniqueSlug, isSlugFree } from "korvessa-collections/collections/communities/slugs";

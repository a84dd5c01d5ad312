export {
  Organizations as default,
  Organizations,
} from "korvessa-collections/collections/organizations/organizations";
export { default as Profiles, ProfilesSearch } from "korvessa-collections/collections/organizations/profiles";

export { default } from "korvessa-collections/collections/people/people";
export { default as Profiles, ProfilesSearch } from "korvessa-collections/collections/people/profiles";

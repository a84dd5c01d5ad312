export { PeopleCollection as default } from "korvessa-collections/collections/people/people";
export {
  PeopleProfileCollection as Profiles,
  ProfilesSearch,
} from "korvessa-collections/collections/people/profiles";

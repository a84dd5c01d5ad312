export { byJobsIds } from "./by-jobs-ids";
export { byJobsType } from "./by-jobs-type";

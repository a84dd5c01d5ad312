export { byIdData } from "korvessa-ui/containers/helpers/users/by-id-data";
export { bySupervisorData } from "korvessa-ui/containers/helpers/users/by-supervisor";
export { bySupervisorIdData } from "korvessa-ui/containers/helpers/users/by-supervisor-id";
export { forPersonData } from "korvessa-ui/containers/helpers/users/for-person-data";

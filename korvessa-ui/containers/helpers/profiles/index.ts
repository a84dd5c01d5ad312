export { byPersonIdDataForNotification } from "korvessa-ui/containers/helpers/profiles/by-person-id-data-for-notification";
export { forPersonData } from "korvessa-ui/containers/helpers/profiles/for-person-data";

import { IMAGES_S3_HOST } from "./images";

/** Stands in the place of a name that is missing, or that the reader may not see. */
export const NAME_NOT_SHOWN = "Name not shown";

/** The picture of a person who has none. */
export const DEFAULT_PROFILE_IMAGE_URL = `${IMAGES_S3_HOST}people-profile-default.png`;

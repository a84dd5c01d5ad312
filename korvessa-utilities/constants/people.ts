import { IMAGES_S3_HOST } from "./images";

/** The picture of a person who has none. */
export const DEFAULT_PROFILE_IMAGE_URL = `${IMAGES_S3_HOST}people-profile-default.png`;

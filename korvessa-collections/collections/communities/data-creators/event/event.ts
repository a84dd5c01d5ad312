import type { CreatorsByType } from "korvessa-collections/collections/communities/data-creators/creator";
import {
  meetingsConfig,
  organizationsConfig,
  peopleConfig,
} from "korvessa-collections/collections/communities/data-creators/event/attributes";
import { cloneContent } from "korvessa-collections/collections/communities/data-creators/event/content/clone-content";
import { profileAdmins } from "korvessa-collections/collections/communities/data-creators/event/profile-admins";
import {
  communicationSettings,
  metadataSeoSettings,
  peopleProfileSettings,
  singleSignOn,
} from "korvessa-collections/collections/communities/data-creators/event/settings";
import { stylesLogo } from "korvessa-collections/collections/communities/data-creators/event/styles-logo";
import { surveys } from "korvessa-collections/collections/communities/data-creators/event/surveys";
import { templates } from "korvessa-collections/collections/communities/data-creators/event/templates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What a community takes over from another event, by kind. */
export const eventCreatorsByType: CreatorsByType = {
  PEOPLE_CONFIG: peopleConfig(COLLECTIONS_NAMES.PEOPLE_PROFILES),
  MEETINGS_CONFIG: meetingsConfig(COLLECTIONS_NAMES.MEETINGS),
  ORGANIZATIONS_CONFIG: organizationsConfig(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES),
  SURVEYS: surveys,
  PEOPLE_PROFILE_ADMINS: profileAdmins,
  COMMUNICATION_TEMPLATES: templates,
  STYLES_LOGO: stylesLogo,
  PEOPLE_PROFILE_SETTINGS: peopleProfileSettings,
  COMMUNICATION_SETTINGS: communicationSettings,
  METADATA_SEO_SETTINGS: metadataSeoSettings,
  SINGLE_SIGN_ON_SETTINGS: singleSignOn,
  CONTENT: cloneContent,
};

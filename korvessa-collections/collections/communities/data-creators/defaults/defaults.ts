import type { CreatorsByType } from "korvessa-collections/collections/communities/data-creators/creator";
import { forums } from "korvessa-collections/collections/communities/data-creators/defaults/forums";
import { meetingsConfig } from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/meetings-config";
import { organizationsConfig } from "korvessa-collections/collections/communities/data-creators/defaults/organizations-config/organizations-config";
import { peopleConfig } from "korvessa-collections/collections/communities/data-creators/defaults/people-config/people-config";
import { permissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/permissions";
import { samples } from "korvessa-collections/collections/communities/data-creators/defaults/samples";

/** What a community gets of each kind that it does not take over from another event. */
export const defaultCreatorsByType: CreatorsByType = {
  SAMPLES: samples,
  FORUMS: forums,
  ORGANIZATIONS_CONFIG: organizationsConfig,
  PEOPLE_CONFIG: peopleConfig,
  MEETINGS_CONFIG: meetingsConfig,
  PERMISSIONS: permissions,
};

/*
 * Feeds the attributes group with the fields of a meeting. The meeting is taken from the props or
 * loaded by id, its community's attributes are joined to it, and in the preview of a page a
 * made-up entry takes their place.
 */
import { AttributesGroup } from "korvessa-ui/components/attributes-group/attributes-group";
import {
  attributesByContext,
  createAttributesComposer,
} from "korvessa-ui/containers/attributes-group/helpers";
import type { AttributesData } from "korvessa-ui/containers/attributes-group/helpers";
import type { CommunityProps, RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { branch } from "korvessa-vendor/composers";

type Needed = CommunityProps &
  RouteProps &
  Readonly<{ meeting?: RecordIn<"meetings"> | undefined; meetingId?: string | undefined }>;

function ofMeeting(): Composer<AttributesData, Needed>;
function ofMeeting() {
  // The meeting has to be there before the attributes are composed, since their values are read
  // from it. A meeting already in the props skips the lookup. The owner is named because the
  // default would be profile.
  return compose(
    branch(({ meeting }: Needed) => !meeting, meetingById()),
    createAttributesComposer({
      collectionName: COLLECTIONS_NAMES.MEETINGS,
      attributeOwnerProp: "meeting",
    }),
  );
}

/** Brings what the page's meeting holds in the fields that its community has added. */
export const meetingAttributesComposer = attributesByContext(ofMeeting());

export const MeetingAttributesGroupData = meetingAttributesComposer(AttributesGroup);

import { PeopleList } from "korvessa-ui/components/people/people-list";
import { useTalkNowMeetings } from "korvessa-ui/components/talk-now/hooks";
import { useOrgStaffProfiles } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-org-staff-profiles";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";

type Props = Readonly<{
  organizationId: string;
  communityId: string;
  community: Community;
  /** The page has a section of those who answer calls, as long as there are sessions for it. */
  hasCalls: boolean;
  isMobile?: boolean | undefined;
  styleName: StyleName;
}>;

/** Whom one meets at the booth, besides those who stand on the page already. */
export function Staff({ organizationId, communityId, community, hasCalls, isMobile, styleName }: Props) {
  const { staffProfiles } = useOrgStaffProfiles({ organizationId, communityId, clickedReassign: true });
  const { nextSession } = useTalkNowMeetings({ community });
  const profiles = staffProfiles.filter(
    ({ membership }) => !(hasCalls && nextSession && membership?.isTalkNowStaff),
  );
  if (profiles.length === 0) return null;
  return (
    <section {...styleName("staff")}>
      <h3 {...styleName("heading")}>Our people</h3>
      <PeopleList
        profiles={profiles}
        isMobile={isMobile}
        styleName={styleName}
        photoSize={PEOPLE_GALLERY_PHOTO_SIZES.SMALL}
      />
    </section>
  );
}

import { PeopleList } from "korvessa-ui/components/people/people-list";
import { useOrgStaffProfiles } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-org-staff-profiles";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";

type Props = Readonly<{
  organizationId: string;
  communityId: string;
  isMobile?: boolean | undefined;
  styleName: StyleName;
}>;

/** Whom one meets at the booth. */
export function Staff({ organizationId, communityId, isMobile, styleName }: Props) {
  const { staffProfiles } = useOrgStaffProfiles({ organizationId, communityId, clickedReassign: true });
  if (staffProfiles.length === 0) return null;
  return (
    <section {...styleName("staff")}>
      <h3 {...styleName("heading")}>Our people</h3>
      <PeopleList
        profiles={staffProfiles}
        isMobile={isMobile}
        styleName={styleName}
        photoSize={PEOPLE_GALLERY_PHOTO_SIZES.SMALL}
      />
    </section>
  );
}

export default Staff;

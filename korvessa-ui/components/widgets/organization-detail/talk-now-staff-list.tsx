/*
 * Shows the people who answer calls for a booth, at first only a few of them, with a button to
 * call each one. The people come from the client's collection through a tracker, so the rows
 * follow changes in it. Whether buttons appear is decided once for all rows, while presence and
 * being the reader oneself are passed to each button, which turns them into its reason for being
 * off.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Person } from "korvessa-ui/components/person/person";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { Session } from "korvessa-ui/components/talk-now/hooks";
import TalkNowActionButton from "korvessa-ui/components/widgets/organization-detail/talk-now-action-button";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { cropImage } from "korvessa-utilities/common/images";
import { takesDirectCalls } from "korvessa-utilities/common/talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useState } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";

/** So many are shown at first. */
const FEW = 4;

type Props = Readonly<{
  styleName: StyleName;
  organization: RecordIn<"organizations">;
  communityId: string;
  /** The reader. */
  personId?: string | null | undefined;
  community: Community;
  isMobile?: boolean | undefined;
  allSessions: readonly Session[];
  /**
   * Handed to each button as its current session; if it is undefined the buttons are off.
   */
  nextSession?: Session | undefined;
  /**
   * While false, the rows stay but have no buttons.
   */
  isRunning: boolean;
}>;

/** Who answers the calls to a booth, and who of them is there. */
export default function TalkNowStaffList(props: Props) {
  const { styleName, organization, communityId, personId, community } = props;
  const { isMobile, allSessions, nextSession, isRunning } = props;
  const [isExpanded, setIsExpanded] = useState(false);
  // Renamed to the field of the profiles, so that it can stand in the query below in short form.
  const { _id: staffOrganizationId } = organization;
  const staff = useTracker(
    () =>
      getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
        .find({ communityId, staffOrganizationId, "membership.isTalkNowStaff": true })
        .fetch(),
    [communityId, staffOrganizationId],
  );
  // The hook stands before the && so that it runs on every render. With isRunning in front it
  // would be skipped at times, and React would lose track of the hooks.
  const canBeCalled =
    useTracker(
      () => takesDirectCalls(community, organization.profileFor(communityId)),
      [community, organization, communityId],
    ) && isRunning;
  // Below the hooks for the same reason; with nobody to show, neither rows nor toggle are
  // rendered.
  if (staff.length === 0) return null;
  // Stops the link from following its "#" target before the list is opened or closed.
  const toggle = (event: MouseEvent): void => {
    event.preventDefault();
    setIsExpanded(!isExpanded);
  };
  return (
    <>
      <div className="staff-row">
        {(isExpanded ? staff : staff.slice(0, FEW)).map((profile) => {
          // One value for two uses: it marks the person in the row, and when undefined it makes
          // the button say that they are not at the booth.
          const status = profile.isInBooth ? "talk-now-available" : undefined;
          // Prepared for each row but placed only if calls are possible. The comparison with the
          // reader's id turns off the button in the reader's own row.
          const call = (
            <TalkNowActionButton
              {...{
                personId,
                isMobile,
                styleName,
                community,
                communityId,
                allSessions,
                organization,
                status,
              }}
              currentSession={nextSession}
              isSpecificStaffCall
              responderId={profile.personId}
              isStaff={profile.personId === personId}
            />
          );
          // With 6 people, 4 rows appear and the link reads "Show All 6 staff members"; once
          // opened, it offers to show 4 again. With 4 or fewer there is no link, as nobody is
          // hidden.
          return (
            <div key={`org_staff_${profile._id}`} className="staff-column">
              <Person
                styleName={styleName}
                className="m-left"
                profile={profile}
                photoUrl={cropImage(profile.photoUrl(), { width: 50, height: 50 })}
                displayAttributeKeys={["firstName", "lastName", "title"]}
                enableRibbons={false}
                status={status}
              />
              {canBeCalled && call}
            </div>
          );
        })}
      </div>
      {staff.length > FEW && (
        <AppLink className="toggle-length" to="#" onClick={toggle}>
          {isExpanded ? `Show ${FEW} staff members` : `Show All ${staff.length} staff members`}{" "}
          <Icon name={`far fa-chevron-${isExpanded ? "up" : "down"}`} />
        </AppLink>
      )}
    </>
  );
}

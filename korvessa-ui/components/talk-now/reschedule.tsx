/*
 * Offers two ways on after a missed call to a booth: scheduling a private meeting, or sending a
 * request for information. Each has its own condition, so a reader may see both, one or neither.
 * Finishing either way ends in the same callback, which clears the organisation and thereby closes
 * this panel.
 */
import { RequestInformationButton } from "korvessa-ui/components/shared/controls/organization-request-info-controls";
import type { ActionButton as ActionButtonOfCall } from "korvessa-ui/components/talk-now/popup-action";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { isRequestInformationNotAvailable } from "korvessa-utilities/common/scanner";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

type Props = Readonly<{
  openScheduleMeetingPage: (query: Readonly<{ organizationId: string }>) => void;
  /**
   * Takes nothing but null: from here the organisation can be cleared, not swapped for another.
   * WaitingCall passes its closeMissed, which takes no argument and drops the missed call.
   */
  setRescheduleOrgId: (organizationId: null) => void;
  /** The organisation whose staff is busy. */
  rescheduleOrgId: string;
  ActionButton: ActionButtonOfCall;
  styleName: StyleName;
  community: Community;
  organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
  /**
   * The reader, who made the call. It decides whether a request for information can be offered.
   */
  callerProfile?: RecordIn<"people-profiles"> | undefined;
}>;

/** What somebody can do whose call nobody has taken. */
export function TalkNowReschedule({
  openScheduleMeetingPage,
  setRescheduleOrgId,
  rescheduleOrgId,
  ActionButton,
  styleName,
  community,
  organizationProfile,
  callerProfile,
}: Props) {
  const done = (): void => setRescheduleOrgId(null);
  // The missed call is closed before the page opens, so the panel does not stay over the
  // scheduling page. The id is still at hand afterwards, because rescheduleOrgId is a prop
  // captured by this render.
  const schedule = (): void => {
    done();
    openScheduleMeetingPage({ organizationId: rescheduleOrgId });
  };
  const parties = { community, organizationProfile, peopleProfile: callerProfile };
  // Staff cannot send a request to their own booth: with staffOrganizationId "a" and
  // rescheduleOrgId "a" the block is hidden, with "b" it may show. If callerProfile is not there
  // yet, the comparison passes and the helper's verdict on the three parties decides alone.
  const canAsk =
    !isRequestInformationNotAvailable(parties) && callerProfile?.staffOrganizationId !== rescheduleOrgId;
  return (
    <div className="talkNowPopup_reschedule">
      {community.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_PRIVATE) && (
        <div>
          <b>Schedule a private meeting</b>
          <p>We automatically find slots where both you and one of our experts are free.</p>
          <ActionButton
            className="m-outline m-small"
            text="Schedule"
            action="reschedule"
            onClick={schedule}
          />
        </div>
      )}
      {canAsk && (
        <div>
          <b>Get in touch</b>
          <p>Drop us a message. We will private message you back. We can plan a meeting when we connect.</p>
          <RequestInformationButton
            styleName={styleName}
            overrideOrganizationId={rescheduleOrgId}
            buttonStyleName=""
            buttonClassName="button talkNow_action-button m-outline m-small"
            onComplete={done}
          />
        </div>
      )}
    </div>
  );
}

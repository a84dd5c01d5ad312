/*
 * Shows which staff member looks after a lead, and offers to take the lead or pass it to a
 * colleague. The take button and the colleague select both end in assign, which sends the method
 * call, reports the outcome, then closes the select and, through setCurrentLeadId, the lead's
 * details. Two flags steer the view: isSending puts a loading sign in place of everything, and
 * isChoosing swaps the reassign button for the select. Portrait and names come from the profiles
 * of useOrgStaffProfiles, looked up by person id.
 */
import { show, STASHED } from "korvessa-ui/actions/flashes";
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { sentOrKept } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-contact";
import { useOrgStaffProfiles } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-org-staff-profiles";
import { FocusReturn, useFocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { showDone, showFailed } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { cropImage } from "korvessa-utilities/common/images";
import {
  PEOPLE_GALLERY_PHOTO_DIMENSIONS,
  PEOPLE_GALLERY_PHOTO_SIZES,
} from "korvessa-utilities/constants/widgets";
import { useState } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  staffAssignedTo?: string | null | undefined;
  currentPersonId: string | null | undefined;
  photoSize?: keyof typeof PEOPLE_GALLERY_PHOTO_DIMENSIONS;
  organizationId: string;
  leadPersonId: string;
  communityId: string;
  /** Which lead's details are open: none once somebody has taken it. */
  setCurrentLeadId?: ((leadId: string | null) => void) | undefined;
}>;

/** Who of the staff looks after a lead, and lets the reader take it, or hand it to a colleague. */
export function PersonAssignedToComponent({
  staffAssignedTo,
  currentPersonId,
  photoSize = PEOPLE_GALLERY_PHOTO_SIZES.SMALL,
  organizationId,
  leadPersonId,
  communityId,
  setCurrentLeadId,
}: Props) {
  const [isChoosing, setIsChoosing] = useState(false);
  // The details go when somebody has taken the lead.
  useFocusReturn();
  // The hook learns through clickedReassign whether the select is open. findProfile serves both
  // the person shown as assigned and the name in the success notice.
  const { staffProfiles, findProfile } = useOrgStaffProfiles({
    organizationId,
    communityId,
    clickedReassign: isChoosing,
  });
  const { call } = useMethod("leads#assignLeadToPerson", { tellsRefusal: true });
  const [isSending, setIsSending] = useState(false);
  const dispatch = useDispatch<AppDispatch>();
  const isHere = useIsHere();
  // Administrators hand leads out, and look after none.
  const { profile } = useCurrentUser();
  // Without a staff organisation in the profile the left side is undefined, which never equals the
  // id, so the button for taking the lead stays away.
  const isStaff = memberProfile(profile)?.staffOrganizationId === organizationId;
  const tell = (assignTo: string): void => {
    // A colleague whose profile is not found is still announced, as "Your colleague has been
    // assigned to the lead".
    const name = findProfile(assignTo)?.getFullName() ?? "Your colleague";
    showDone(
      assignTo === currentPersonId
        ? "You have been assigned to the lead"
        : `${name} has been assigned to the lead`,
    );
  };
  const refuse = (error: unknown): void => showFailed(`Error while assigning: ${whyFailed(error)}`);
  const assign = async (assignTo: string): Promise<void> => {
    setIsSending(true);
    // Held in a variable because the promise is used twice: sentOrKept waits on it, and the
    // stashed branch attaches a handler to it.
    const sending = call({ assignTo, leadPersonId, organizationId, communityId });
    try {
      if (await sentOrKept(sending)) tell(assignTo);
      else {
        dispatch(show(STASHED));
        // Nothing here awaits the call any longer, so a later rejection reaches refuse only
        // through this handler.
        sending.catch(refuse);
      }
    } catch (error) {
      refuse(error);
      // The finally block still runs, but the select and the details stay open, so the reader can
      // try again.
      return;
    } finally {
      setIsSending(false);
    }
    // Reached after a stashed call as well as after a completed one.
    setIsChoosing(false);
    if (isHere()) setCurrentLeadId?.(null);
  };
  // Must stay below the hooks, since React needs the same hooks in every render. isChoosing
  // outlives this view, so after a failure the select is back.
  if (isSending) return <Loading />;

  const assigned = findProfile(staffAssignedTo);
  const take = (event: MouseEvent): void => {
    event.stopPropagation();
    // Without a current person the click does nothing. The promise can be left alone because
    // assign catches a failed call itself.
    if (currentPersonId) void assign(currentPersonId);
  };
  // The select leaves out the person already assigned, and a choice there goes through the same
  // assign as the take button.
  return (
    <div className="assigned-to-info">
      {assigned && (
        <>
          <Portrait
            className="photo"
            person={assigned}
            photoUrl={cropImage(assigned.photoUrl(), PEOPLE_GALLERY_PHOTO_DIMENSIONS[photoSize])}
          />
          <span className="name">
            {staffAssignedTo === currentPersonId
              ? "You are assigned to this lead"
              : `${assigned.getFullName()} is assigned to this lead`}
          </span>
        </>
      )}
      {!assigned && isStaff && (
        <button type="button" className="button m-small assign-myself-button" onClick={take}>
          <Icon name="far fa-plus-circle" /> Assign myself to this lead
        </button>
      )}
      {isChoosing ? (
        <>
          <FocusReturn />
          <AdvancedSelect
            className="colleague-select"
            placeholder="Choose a colleague"
            autoFocus
            defaultActive
            options={staffProfiles
              // Whoever works for another booth by now looks after no leads here.
              .filter((profile) => profile.staffOrganizationId === organizationId)
              .filter(({ personId }) => personId !== staffAssignedTo)
              .map((profile) => ({ key: profile.personId ?? "", text: profile.getFullName() }))}
            // Neither the arrow keys choose, as in a select of the browser, nor does Tab.
            defaultActiveFirstOption={false}
            onSelect={(personId) => void assign(String(personId))}
            onBlur={() => setIsChoosing(false)}
          />
        </>
      ) : (
        <button type="button" className="button m-small m-tertiary" onClick={() => setIsChoosing(true)}>
          {assigned ? "Reassign" : "Assign to a colleague"}
        </button>
      )}
    </div>
  );
}

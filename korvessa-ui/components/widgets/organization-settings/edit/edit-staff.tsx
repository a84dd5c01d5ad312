/*
 * Manages who belongs to an organisation's staff at an event. EditStaff reads the members through
 * useOrgStaffProfiles and renders a Colleague for each, who can be removed or switched to taking
 * calls. New members come in through a person picker or a text field for addresses, and both use
 * the same server method. The list is not altered by hand after a call: it follows the records
 * that the hook reads, while the outcome is told in notices.
 */
import { PersonSelect } from "korvessa-ui/components/forms/fields/person-select/person-select";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { useOrgStaffProfiles } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-org-staff-profiles";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useMethodDirect } from "korvessa-ui/hooks/use-method-direct";
import { showDone, showFailed } from "korvessa-ui/notifications/notices";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { memberOf, textsIn } from "korvessa-utilities/common/operation";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { toLower, uniqBy } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";
import type { FormEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  organizationId: string;
  community: Community;
  currentPersonId: string | null | undefined;
}>;

/** Waits for a call and says what has come of it. */
const carryOut = (call: Promise<unknown>, done: string): Promise<void> =>
  call.then(
    () => showDone(done),
    (error: unknown) => showFailed(whyFailed(error)),
  );

/** By the names its user sees whom an address has meant. */
function tellAdded(answer: unknown): void {
  const names = textsIn(memberOf(answer, "names"));
  showDone(names.length > 0 ? `On your staff now: ${names.join(", ")}` : "Your colleague has been added.");
}

/**
 * What one row needs. The row looks nothing up itself, so it can also stand for a person whose
 * profile is absent.
 */
type ColleagueProps = Readonly<{
  personId: string;
  /** Nothing for who has yet to join the event. */
  profile: RecordIn<"people-profiles"> | undefined;
  /**
   * Whether the community has the call feature. The check box also requires that the profile's
   * staffOrganizationId is this very organisation, so somebody listed under another one gets none
   * here.
   */
  hasCalls: boolean;
  /**
   * Disables the remove button in the reader's own row, so they can't take themselves off the
   * staff here.
   */
  isCurrentPerson: boolean;
  place: Readonly<{ organizationId: string; communityId: string }>;
}>;

/** Somebody of the staff, whether they take calls, and the way to remove them. */
function Colleague({ personId, profile, hasCalls, isCurrentPerson, place }: ColleagueProps) {
  // True between the first click on Remove and the answer; meanwhile the row shows Remove and Keep
  // in place of the single button.
  const [isAsking, setIsAsking] = useState(false);
  const remove = useMethodDirect("organizations/profile#removeMember");
  const toggle = useMethodDirect("people/profiles#toggleIsTalkNowStaff");
  const { communityId } = place;
  // Also goes into the notices and the button's label, so these read well for somebody without a
  // profile.
  const name = profile?.getFullName() ?? "A colleague who has yet to join this event";
  const leave = (): void => {
    // The question closes before the server answers. If the removal fails, the row stays, a notice
    // gives the reason, and the button can be used again.
    setIsAsking(false);
    void carryOut(remove.call(place, { personId }), `${name} is no longer on your staff.`);
  };
  return (
    <li>
      <Portrait className="photo" person={profile ?? {}} photoUrl={profile?.photoUrl()} />
      <span className="name">
        <strong>{name}</strong>
        <small>{profile?.title}</small>
      </span>
      {hasCalls && profile?.staffOrganizationId === place.organizationId && (
        <label className="booth-staff_calls">
          <input
            type="checkbox"
            checked={Boolean(profile.membership?.isTalkNowStaff)}
            onChange={({ target: { checked: isTalkNowStaff } }) =>
              void carryOut(
                toggle.call({ personId, communityId, isTalkNowStaff }),
                isTalkNowStaff ? `${name} takes calls now.` : `${name} takes no calls any more.`,
              )
            }
          />{" "}
          Takes calls
        </label>
      )}
      {isAsking ? (
        <span className="booth-staff_question">
          <button type="button" className="button m-small" onClick={leave}>
            Remove
          </button>
          <button type="button" className="button m-small m-tertiary" onClick={() => setIsAsking(false)}>
            Keep
          </button>
        </span>
      ) : (
        <button
          type="button"
          className="button m-small m-tertiary"
          disabled={isCurrentPerson}
          onClick={() => setIsAsking(true)}
          aria-label={`Remove ${name}`}
        >
          Remove
        </button>
      )}
    </li>
  );
}

/** Who works for the organisation at this event, and who of them takes calls. */
export function EditStaff({ organizationId, community, currentPersonId }: Props) {
  const { _id: communityId } = community;
  // The hook waits for this flag before it subscribes; here the list is needed from the start, so
  // it is set for good.
  const { staffProfiles, awaitedIds } = useOrgStaffProfiles({
    organizationId,
    communityId,
    clickedReassign: true,
  });
  // Members with a profile come first, in the hook's order by name, followed by those who have yet
  // to join. Both kinds get the same shape, with personId serving as the React key.
  const staff = [
    ...staffProfiles.map((profile) => ({ personId: profile.personId, profile })),
    ...awaitedIds.map((personId) => ({ personId, profile: undefined })),
  ];
  // The raw text of the address field, which may hold several addresses at once.
  const [email, setEmail] = useState("");
  const add = useMethodDirect("organizations/profile#addMember");
  // The first argument of both adding and removing, so the two act on the same organisation and
  // community.
  const place = { organizationId, communityId };
  const invite = async (event: FormEvent): Promise<void> => {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // Splits at spaces, commas and semicolons, drops the empty pieces that separators at the ends
    // leave, and keeps the first spelling of each address regardless of case. "A, a; b" becomes A,
    // a and b, then A and b. The count has to be free of duplicates, since it is compared with the
    // answer below.
    const emails = uniqBy(email.split(/[\s,;]+/).filter(Boolean), toLower);
    if (emails.length === 0) return;
    try {
      const answer = await add.call(place, { emails });
      const unknown = textsIn(memberOf(answer, "unknown"));
      const awaited = textsIn(memberOf(answer, "awaited"));
      // Unknown addresses stay in the field to be corrected, and the others disappear from it.
      // After a failed call this line is not reached, so the whole text remains.
      setEmail(unknown.join(", "));
      // What is neither unknown nor awaited was added at once. Of three addresses with one unknown
      // and one awaited, 2 < 3 holds and the names are told; of two such addresses, 2 < 2 does
      // not, and that notice is left out.
      if (unknown.length + awaited.length < emails.length) tellAdded(answer);
      if (awaited.length > 0) showDone(`On your staff after joining this event: ${awaited.join(", ")}`);
      if (unknown.length > 0) showFailed(`Nobody has registered with this address: ${unknown.join(", ")}`);
    } catch (error) {
      showFailed(whyFailed(error));
    }
  };
  return (
    <section className="booth-staff">
      <h3>Staff</h3>
      <p className="app-help-text">
        Your colleagues see your leads and can change this page. Whoever you remove no longer does.
      </p>
      <ul className="booth-staff_list">
        {staff.map(({ personId, profile }) => (
          <Colleague
            key={personId}
            personId={personId}
            profile={profile}
            hasCalls={community.isSomeFeatureEnabled(COMMUNITY_FEATURES.TALK_NOW)}
            isCurrentPerson={personId === currentPersonId}
            place={place}
          />
        ))}
      </ul>
      <form className="booth-staff_add" onSubmit={(event) => void invite(event)}>
        <label className="field">
          <span className="label">Add a colleague by name</span>
          <PersonSelect
            name="new-staff"
            value={null}
            excludeIds={staffProfiles.map(({ personId }) => personId)}
            onChange={(selectedPersonId: unknown) => {
              // The picker's value arrives as unknown, so anything but a string, such as a cleared
              // choice, sends no call.
              if (typeof selectedPersonId === "string")
                void add
                  .call(place, { selectedPersonId })
                  .then(tellAdded, (error: unknown) => showFailed(whyFailed(error)));
            }}
          />
        </label>
        <label className="field">
          <span className="label">or by e-mail address</span>
          <input
            type="text"
            inputMode="email"
            className="input"
            value={email}
            onChange={({ target }) => setEmail(target.value)}
          />
        </label>
        <button type="submit" className="button m-small" disabled={email.trim() === "" || add.isLoading}>
          Add
        </button>
      </form>
    </section>
  );
}

/*
 * Shows one lead: the person, the address if it is known, messages, notes and interactions. Two
 * flags choose what is drawn: scanning puts a box for a first note where the notes editor would
 * stand, and isSelfScanned turns the page round for a person who is the lead and writes to the
 * booth. The profile is subscribed to, the address is asked for by a method call of its own, and
 * everything else is read from the lead passed in. After a scan the details are closed by handing
 * null to setLead.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Loading } from "korvessa-ui/components/shared/loading";
import { useHold } from "korvessa-ui/components/shared/notes/use-note";
import { useLeadContact } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-contact";
import {
  leadDraftName,
  useLeadDraft,
} from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-draft";
import { LeadInteractions } from "korvessa-ui/components/widgets/organization-settings/leads/app/lead-interactions";
import { LeadNotes } from "korvessa-ui/components/widgets/organization-settings/leads/app/lead-notes";
import { PersonAssignedToComponent } from "korvessa-ui/components/widgets/organization-settings/leads/app/person-assigned-to";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { call as callMethod } from "korvessa-utilities/lib/ddp/call";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useEffect, useState } from "korvessa-vendor/react";

type Lead = RecordIn<"leads">;

/** A scan answers a person who has scanned a booth's code only who has become whose lead. */
type ShownLead = Pick<Lead, "_id" | "organizationId" | "personId"> &
  Partial<
    Pick<Lead, "notes" | "messages" | "interactions" | "staffAssignedTo" | "scannedCount" | "requestsCount">
  >;

/**
 * Subscribes and reads within one tracked function, with the same terms as subscription argument
 * and as query. The two results are independent: isLoading can still be true when a profile that
 * was stored earlier has already been found.
 */
function useLeadPersonProfile({
  personId,
  communityId,
}: Readonly<{ personId: string; communityId: string }>) {
  return useTracker(() => {
    const terms = { personId, communityId };
    const isLoading = subscribe("people/profiles#byPersonId", terms).isLoading();
    return { isLoading, personProfile: getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(terms) };
  }, [personId, communityId]);
}

/** The address of a lead who has given it to the booth. Another contact may open it. */
function useAddress(lead: ShownLead, isStaff: boolean): string | undefined {
  // The answer is stored with the id of the lead it was asked for, so that it can be told apart
  // once another lead is shown.
  const [known, setKnown] = useState<Readonly<{ leadId: string; email: unknown }>>();
  const { _id: leadId, organizationId, interactions = [] } = lead;
  // Only the number is a dependency of the effect. When it goes from 2 to 3 the address is asked
  // for again, even though the lead is the same.
  const contacts = interactions.length;
  useEffect(() => {
    // Somebody who has scanned a booth's code is the lead, so no request is made for them.
    if (!isStaff) return undefined;
    let isHere = true;
    // The error is not looked at: whatever arrives as the address is stored, and the check for a
    // string at the end turns anything else into undefined.
    callMethod("leads#addressOf", { organizationId, leadId }, (_error, email) => {
      if (isHere) setKnown({ leadId, email });
    });
    // Runs on unmount and before the next request, so that a late answer to an earlier request
    // sets no state.
    return () => {
      isHere = false;
    };
  }, [isStaff, leadId, organizationId, contacts]);
  // Right after a change of lead, the state still holds the former lead's address. Comparing the
  // ids hides it until the new answer has come.
  return known?.leadId === leadId && typeof known.email === "string" ? known.email : undefined;
}

type AfterScanProps = Readonly<{
  lead: ShownLead;
  isSelfScanned: boolean;
  setLead: ((lead: null) => void) | undefined;
}>;

/** A note on whom one has just scanned, or a few words to the booth whose code one has scanned. */
function AfterScan({ lead, isSelfScanned, setLead }: AfterScanProps) {
  // The draft goes by a name derived from the lead and from which side is writing.
  const [text, setText] = useLeadDraft(leadDraftName(lead, isSelfScanned));
  const communityId = useCommunity()?._id ?? "";
  const { send, isSending } = useLeadContact({
    done: isSelfScanned ? "Message sent" : "Note saved",
    failed: "This could not be saved",
  });
  // Needed because saving takes time: by the time it has finished, the reader may have left these
  // details.
  const isHere = useIsHere();
  // The hold lasts as long as the box contains more than white space. A successful save empties
  // the box and thereby ends it.
  useHold(text.trim() !== "");
  const { EDIT, REQUEST } = LEAD_INTERACTIONS_TYPES;
  const { organizationId, personId } = lead;
  // Resolves to true when nothing remains to be saved, which includes an empty box, and to false
  // when sending failed. In that case the words stay in the box for another attempt.
  const save = async (): Promise<boolean> => {
    const words = text.trim();
    if (!words) return true;
    // The two sides record different interactions. Staff who type " call back " send an EDIT with
    // the note "call back"; the person who scanned sends a REQUEST, with the words under message.
    const said = isSelfScanned ? { type: REQUEST.value, message: words } : { type: EDIT.value, note: words };
    const isSaved = await send({ organizationId, personId, communityId, ...said });
    // The box is read-only while sending, so emptying it here cannot wipe words that were typed
    // after the request went out.
    if (isSaved) setText("");
    return isSaved;
  };
  // Closes only after a successful save, and only if the reader is still here. With an empty box
  // save gives true at once, so the same button then simply means "Scan again". Where no setLead
  // was passed, nothing closes.
  const saveAndClose = async (): Promise<void> => {
    if ((await save()) && isHere()) setLead?.(null);
  };
  return (
    <div className="scanDetails_notes">
      <label>
        <strong>{isSelfScanned ? "Leave a message:" : "Notes:"}</strong>
        <textarea
          className="input scanDetails-textarea-input"
          rows={4}
          maxLength={5000}
          readOnly={isSending}
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
      </label>
      <button
        type="button"
        className="button scanDetails_save"
        disabled={isSending || text.trim() === ""}
        onClick={() => void save()}
      >
        {isSelfScanned ? "Send" : "Save"}
      </button>
      <button
        type="button"
        className="button m-secondary scanDetails_saveAndScan"
        disabled={isSending}
        onClick={() => void saveAndClose()}
      >
        {text.trim() === "" ? "Scan again" : "Save and scan again"}
      </button>
    </div>
  );
}

type WordsProps = Readonly<{
  className: string;
  heading: string;
  said: readonly Readonly<{ message: string; createdAt?: Date | null | undefined }>[];
}>;

/**
 * Returns nothing for an empty list, so no heading is left standing alone. The key joins time and
 * text, which keeps equal words sent at different times apart. A message without a date is drawn
 * without a time.
 */
function Words({ className, heading, said }: WordsProps) {
  const format = useDateTimeFormatter();
  if (said.length === 0) return null;
  return (
    <div className={className}>
      <strong>{heading}</strong>
      {said.map(({ message, createdAt }) => (
        <blockquote key={`${Number(createdAt)} ${message}`}>
          {message}
          <small>{createdAt && format(createdAt, { showDate: true, showTime: true })}</small>
        </blockquote>
      ))}
    </div>
  );
}

type Props = Readonly<{
  lead: ShownLead;
  /**
   * Used for the link to the person, the assignment and the notes editor. The address and the
   * words written after a scan go by the organizationId of the lead itself.
   */
  organizationId: string;
  /** Closes the details with null. */
  setLead?: ((lead: null) => void) | undefined;
  /** The lead has just been scanned. */
  scanning?: boolean | undefined;
  /** The reader has scanned the code of a booth, and is the lead. */
  isSelfScanned?: boolean | undefined;
  staffOrganizationId?: string | null | undefined;
  /** Says which lead's details are open. */
  setCurrentLeadId?: ((leadId: string | null) => void) | undefined;
  styleName: StyleName;
}>;

/** The page of a lead: for the booth's staff within its leads, to which it leads back then. */
const pathToPerson = (personId: string, organizationId: string | undefined): string =>
  organizationId
    ? `${getUrl("ORGANIZATION_LEADS", { organizationId })}/${APP_PATHS.PEOPLE}/${personId}`
    : getUrl("ATTENDEE_DETAILS", { personId });

/** Who a lead is, and what has happened so far. */
export function OrganizationLeadDetails({
  lead,
  organizationId,
  setLead,
  scanning = false,
  isSelfScanned = false,
  setCurrentLeadId,
}: Props) {
  const communityId = useCommunity()?._id ?? "";
  const { personId: currentPersonId } = useCurrentUser();
  // A lead seen by the person who scanned may carry little more than its ids, hence the empty
  // lists as defaults.
  const { personId, notes = [], messages = [], interactions = [], staffAssignedTo } = lead;
  const { isLoading, personProfile } = useLeadPersonProfile({ personId, communityId });
  // The hooks stand before the early return below, because React needs the same hooks in the same
  // order on each render.
  const email = useAddress(lead, !isSelfScanned);
  // A profile that is already stored is shown at once, even while the subscription is still
  // loading. If loading ends without one, the page is drawn all the same, with a substitute name
  // and no link.
  if (isLoading && !personProfile) return <Loading />;

  // The || also replaces an empty name, not only a missing profile.
  const name = personProfile?.getFullName() || "Somebody who does not show their name";
  const { title, companyName } = personProfile ?? {};
  // The latest of them stands where the next is written.
  const earlier = scanning ? notes : notes.slice(0, -1);
  // With the notes A, B, C, the earlier ones are A and B, drawn as B, A; during a scan all three
  // are drawn as C, B, A. Both toReversed and the spread before reverse work on a copy, since
  // reversing in place would change the arrays of the lead passed in. The key on the assignment
  // and on the scan box remounts them for another lead, so that no state is carried over.
  return (
    <div className="scanDetails" data-cy="lead-details">
      <div className="scanDetails_info">
        <Portrait
          className="scanDetails_image"
          person={personProfile ?? {}}
          photoUrl={personProfile?.photoUrl()}
        />
        <h3 className="scanDetails_name">
          {personProfile ? (
            <AppLink to={pathToPerson(personId, isSelfScanned ? undefined : organizationId)}>{name}</AppLink>
          ) : (
            name
          )}
        </h3>
        {title && <div className="scanDetails_title">{title}</div>}
        {companyName && <div className="scanDetails_company">{companyName}</div>}
        {email && (
          <a className="scanDetails_email" href={`mailto:${email}`}>
            {email}
          </a>
        )}
      </div>
      {isSelfScanned && <p>Your card is with the booth now. They will get in touch.</p>}
      {!isSelfScanned && !scanning && (
        <PersonAssignedToComponent
          key={lead._id}
          {...{ staffAssignedTo, currentPersonId, organizationId, communityId, setCurrentLeadId }}
          leadPersonId={personId}
        />
      )}
      <Words className="scanDetails_messagesText" heading="Messages:" said={messages} />
      {scanning ? (
        <AfterScan key={lead._id} {...{ lead, isSelfScanned, setLead }} />
      ) : (
        <LeadNotes
          {...{ notes, currentPersonId, staffAssignedTo, organizationId, communityId }}
          leadId={lead._id}
          leadPersonId={personId}
        />
      )}
      {!isSelfScanned && (
        <Words className="scanDetails_notesText" heading="Earlier notes:" said={earlier.toReversed()} />
      )}
      {!isSelfScanned && (
        <LeadInteractions
          interactions={[...interactions].reverse()}
          communityId={communityId}
          leadPersonId={personId}
        />
      )}
    </div>
  );
}

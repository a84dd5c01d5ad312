import { onScan } from "korvessa-ui/actions/scanner";
import type { Scan } from "korvessa-ui/actions/scanner";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { UnsavedNoteContext } from "korvessa-ui/components/shared/notes/use-note";
import {
  leadDraftName,
  readLeadDraft,
} from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-draft";
import { OrganizationLeadDetails } from "korvessa-ui/components/widgets/organization-settings/organization-lead-details";
import { CheckIn } from "korvessa-ui/components/widgets/scanner/check-in";
import type { CheckInAnswer } from "korvessa-ui/components/widgets/scanner/check-in";
import { useHandScanner } from "korvessa-ui/components/widgets/scanner/use-hand-scanner";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { readDraft, writeDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { AppDispatch } from "korvessa-ui/store-state";
import { SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { isTouched } from "korvessa-utilities/common/is-touched";
import { SCANNER_AUTOMATIC_OPEN_DELAY } from "korvessa-utilities/common/scanner";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { useCallback, useEffect, useEffectEvent, useRef, useState } from "korvessa-vendor/react";
import type { SyntheticEvent } from "korvessa-vendor/react";

type Lead = Parameters<NonNullable<Scan["setLead"]>>[0];
type Leads = Readonly<{ lead: Lead; nextLead?: Lead }>;

type Props = Omit<WidgetViewProps, "widgetConfig"> &
  Readonly<{
    community: Community;
    /** For whose booth the member collects leads. */
    staffOrganizationId?: string | undefined;
    /** The name of that booth, when badges become its leads here. */
    leadsOf?: string | undefined;
    /** Where the same member checks people in. */
    pathToEntrance?: string | undefined;
    communityIdToCheckIn?: string | undefined;
    meetingIdToCheckIn?: string | undefined;
    meeting?: RecordIn<"meetings"> | undefined;
    dispatch: AppDispatch;
  }>;

function MeetingLines({ meeting }: Readonly<{ meeting: RecordIn<"meetings"> }>) {
  const format = useDateTimeFormatter({ defaultDateFormat: SHORT_WEEKDAY });
  const { name, startsAtInTimeZone: start, endsAtInTimeZone: end } = meeting;
  const place = meeting.getLocation()?.name;
  return (
    <>
      <div>
        Meeting Check-in:
        <br />
        <b>{name}</b>
      </div>
      {start && end && (
        <div>
          {format(start, { showDate: true })}, {format(start, { showTime: true, showTimeZone: false })} -{" "}
          {format(end, { showTime: true })}
        </div>
      )}
      {place && <div>{place}</div>}
    </>
  );
}

const LAST_SCANNED = "last scanned lead";

/** The last lead, when the page was left in the middle of a note on them. */
function findUnfinished(ownPersonId: string | null | undefined): Lead {
  const { _id, organizationId, personId } = readDraft(LAST_SCANNED);
  const lead = {
    isLead: true,
    _id: String(_id),
    organizationId: String(organizationId),
    personId: String(personId),
  } as const;
  return readLeadDraft(leadDraftName(lead, personId === ownPersonId)) ? lead : null;
}

/**
 * Reads the codes of badges, and shows what they have brought. The phone app has a camera, which opens by itself once. What a
 * code says can also be typed: into the page, since one that asks by a dialog stands still and sends nothing.
 */
export const ScannerWidget = styleNames()(({
  styleName,
  tagName,
  community,
  meeting,
  staffOrganizationId,
  leadsOf,
  pathToEntrance,
  dispatch,
  ...places
}: Props) => {
  const { communityIdToCheckIn, meetingIdToCheckIn } = places;
  const { personId } = useCurrentUser();
  /** The next one waits while a note on the lead before is not saved. */
  const [{ lead, nextLead }, setLeads] = useState<Leads>(() => ({ lead: findUnfinished(personId) }));
  useEffect(() => {
    if (!lead) return;
    const { _id, organizationId, personId } = lead;
    writeDraft(LAST_SCANNED, { _id, organizationId, personId });
  }, [lead]);
  /** For whom somebody has to decide. The next badge does not take their place. */
  const [undecided, setUndecided] = useState<readonly CheckInAnswer[]>([]);
  const without = (one: CheckInAnswer) => (all: readonly CheckInAnswer[]) =>
    all.filter(({ decoded }) => decoded !== one.decoded);
  const setCheckIn = (next: CheckInAnswer | null): void => {
    if (next) setUndecided((all) => [next, ...without(next)(all)]);
  };
  const isUnsaved = useRef(false);
  const hold = useCallback(() => {
    isUnsaved.current = true;
    return () => {
      isUnsaved.current = false;
    };
  }, []);
  const terms = { staffOrganizationId, communityIdToCheckIn, meetingIdToCheckIn };
  const last = useRef(0);
  const scan = (code?: string): void => {
    const turn = ++last.current;
    const setLead = (next: Lead): void => {
      // The answer about the badge before may come while this one is held out.
      if (turn !== last.current) return;
      const isHeld = isUnsaved.current;
      setLeads((now) => (isHeld ? { ...now, nextLead: next } : { lead: next }));
    };
    void onScan({ setCheckIn, setLead, dispatch, ...terms })(code);
  };
  const field = useRef<HTMLInputElement>(null);
  useHandScanner(scan, field);
  const goOn = (): void => {
    if (isCordova()) scan();
    else field.current?.focus();
  };
  const start = (event: SyntheticEvent): void => {
    event.preventDefault();
    const code = field.current?.value.trim();
    if (field.current) field.current.value = "";
    if (code) scan(code);
    // On a phone the keyboard would cover the answer.
    if (code && isTouched()) field.current?.blur();
    else goOn();
  };
  /** Whoever closes a lead goes on to the next badge. */
  const leaveLead = (): void => {
    setLeads((now) => ({ lead: now.nextLead ?? null }));
    goOn();
  };
  const open = useEffectEvent(() => {
    // What is typed before somebody presses anything is a badge. A page that still loads would take no focus.
    if (!lead) goOn();
  });
  useEffect(() => {
    const timer = setTimeout(open, SCANNER_AUTOMATIC_OPEN_DELAY);
    return () => clearTimeout(timer);
  }, []);
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <div {...styleName("repeatedScanInfo")}>
        {communityIdToCheckIn === community._id && <div>Check-in into {community.name}</div>}
        {meeting && meeting._id === meetingIdToCheckIn && <MeetingLines meeting={meeting} />}
        {leadsOf && <div>Badges become leads of {leadsOf}.</div>}
        {pathToEntrance && <AppLink to={pathToEntrance}>Check people in at the entrance</AppLink>}
      </div>
      <form {...styleName("code")} onSubmit={start}>
        <button type="submit" {...styleName("scanButton")}>
          <Icon name="fal fa-barcode-read" />
          <span>Start scanner</span>
        </button>
        <input
          ref={field}
          className="input"
          aria-label="QR Code Text"
          placeholder="QR Code Text"
          autoCapitalize="off"
          autoComplete="off"
          spellCheck={false}
          enterKeyHint="go"
          onKeyDown={(event) => {
            if (event.key === "Tab" && event.currentTarget.value) start(event);
          }}
        />
      </form>
      {lead && (
        <UnsavedNoteContext value={hold}>
          <div {...styleName("leadsList")}>
            {nextLead && (
              <div role="alert">
                <p>The next badge is among your leads. Save your note, or go on without it.</p>
                <p>
                  <button type="button" className="button" onClick={leaveLead}>
                    Next lead
                  </button>
                </p>
              </div>
            )}
            <OrganizationLeadDetails
              lead={lead}
              organizationId={lead.organizationId}
              setLead={leaveLead}
              scanning
              // Exhibitors leave their card at other booths too, and may be moved to one in the middle of a note.
              isSelfScanned={lead.personId === personId}
              staffOrganizationId={staffOrganizationId}
              styleName={styleName}
            />
          </div>
        </UnsavedNoteContext>
      )}
      {undecided.map((checkIn) => (
        <CheckIn
          key={checkIn.decoded}
          {...{ checkIn, styleName }}
          {...places}
          setCheckIn={() => setUndecided(without(checkIn))}
          onNext={goOn}
        />
      ))}
    </WidgetFrame>
  );
});

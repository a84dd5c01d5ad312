/*
 * Tests the lead screens and the scanner in an emulated page, together with the records of a test
 * site. The helpers draw a component, type into it and press its buttons; the tests then read the
 * page or fetch the records through site. The tests build on each other: the lead stored in the
 * first is fetched and changed by later ones, and whoever is signed in stays so until the next
 * sign-in. Their order therefore matters, and one of them run alone may lack its lead.
 */
import { scanMethod } from "korvessa-api/api/scanner/methods/scan";
import Page from "korvessa-collections/models/page";
import { defaultConnection } from "korvessa-platform/client/default";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { sentOrKept } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-contact";
import { LeadNotes } from "korvessa-ui/components/widgets/organization-settings/leads/app/lead-notes";
import { EditStaff } from "korvessa-ui/components/widgets/organization-settings/edit/edit-staff";
import { LeadsTable } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/leads-table";
import { getFirstActiveInteraction } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import { PersonAssignedToComponent } from "korvessa-ui/components/widgets/organization-settings/leads/app/person-assigned-to";
import { ScannerWidget } from "korvessa-ui/components/widgets/scanner/scanner";
import PersonHeader from "korvessa-ui/containers/people/person-header";
import { OrganizationLeadsContainer } from "korvessa-ui/containers/widgets/organization-settings/organization-leads";
import { styleNameDefault as styleName } from "korvessa-ui/composers/style-names/style-name-default";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { openSitePage } from "korvessa-ui/hooks/testing/site-page";
import { browserHistory } from "korvessa-ui/router/history";
import type { AppDispatch } from "korvessa-ui/store-state";
import { eventually, settle, typeInto } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import type { LeadInteractionType } from "korvessa-utilities/constants/leads";
import { Suspense } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { useDispatch } from "korvessa-vendor/react-redux";
import { expect, test, vi } from "vitest";

/**
 * Opened once for the whole file, which is why records and drafts outlast a single test.
 */
const { site, page, draw } = await openSitePage();
const { people, organizationId, communityId } = site;
const { member, staff } = people;

// The emulated page has no places to scroll to.
Element.prototype.scrollIntoView = () => {};

/**
 * The wrappers are the same at each call. A component that is drawn again therefore gets new props
 * and keeps its state, while a different element takes it down; the tests use both.
 */
const show = (element: ReactNode): void =>
  draw(
    <IntlProvider locale="en">
      <Suspense>{element}</Suspense>
    </IntlProvider>,
  );
/**
 * A function, because the field comes and goes and has to be looked up anew.
 */
const field = () => page.querySelector("textarea");

const type = (text: string): void => typeInto(field(), text);

/**
 * The whole text has to match, including the space with which " Assign myself to this lead"
 * begins. If no button has it, nothing is pressed, and a later expectation fails.
 */
const press = (name: string): void =>
  settle(() => [...page.querySelectorAll("button")].find((one) => one.textContent === name)?.click());

test("a note that is refused stays, also when a colleague takes the lead, and never reaches the next one", async () => {
  await site.signInAs("staff");
  // By default the lead belongs to the person who is signed in, who may then write. A second
  // argument gives it to somebody else.
  const notes = (leadPersonId: string, staffAssignedTo = staff.personId) => (
    <LeadNotes
      currentPersonId={staff.personId}
      {...{ leadPersonId, staffAssignedTo, organizationId, communityId }}
    />
  );
  show(notes(member.personId));
  type("Wants ten");
  // This person is no lead yet.
  press("Save");
  // The first button is Save, as there is no Cancel without an earlier note. With text in the
  // field it is disabled just while sending, so here the answer has come.
  await eventually(() => expect(page.querySelector<HTMLButtonElement>("button")?.disabled).toBe(false));
  expect(field()?.value).toBe("Wants ten");

  // Now the lead exists, and the same text can be saved.
  await site.store(C.LEADS, { organizationId, communityId, personId: member.personId, type: "PASSIVE" });
  // A colleague takes the lead.
  show(notes(member.personId, people.otherMember.personId));
  // The field is still there, although the lead belongs to a colleague, because its text is not
  // empty.
  press("Save");
  // With the draft emptied and no right to write, neither reason for the field is left.
  await eventually(() => expect(field()).toBeNull());
  show(notes(member.personId));
  // Exactly one note: the refused attempt has stored nothing.
  expect(await site.find(C.LEADS)).toMatchObject([{ notes: [{ message: "Wants ten" }] }]);

  // What a colleague writes meanwhile does not take the field away.
  type("He is late");
  // The typing above has opened the editor, so the note that arrives here does not replace the
  // field.
  show(
    <LeadNotes
      notes={[{ message: "Call him", createdAt: new Date(), updatedAt: new Date() }]}
      currentPersonId={staff.personId}
      staffAssignedTo={staff.personId}
      {...{ organizationId, communityId }}
      leadPersonId={member.personId}
    />,
  );
  expect(field()?.value).toBe("He is late");
  // Another person changes the key in LeadNotes, and the new component starts with a draft of its
  // own.
  show(notes(staff.personId));
  expect(field()?.value).toBe("");
  // Back at the first lead, whose draft was kept outside the component.
  show(notes(member.personId));
  expect(field()?.value).toBe("He is late");
});

test("a note or a choice that is made without a connection stays on the device, and its maker goes on", async () => {
  await site.signInAs("staff");
  const kept: string[] = [];
  // Stands in for the device's store of waiting calls. It notes the terms of what is put in and
  // keeps nothing else.
  globalThis.methodsStore = {
    iterate: async () => {},
    setItem: async (_key, { terms }) => void kept.push(terms),
    removeItem: async () => {},
    waiting: () => [],
  };
  // Store and connection are shared by the whole file, so both are put back for the tests that
  // follow.
  afterwards(() => {
    globalThis.methodsStore = undefined;
    defaultConnection().reconnect();
  });
  show(
    <LeadNotes
      currentPersonId={staff.personId}
      staffAssignedTo={staff.personId}
      leadPersonId={people.otherMember.personId}
      {...{ organizationId, communityId }}
    />,
  );
  // It may be gone without a sign.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  // A promise that never settles is like a call without an answer. After ten seconds on the false
  // clock the result is false, and the test does not have to wait for it.
  const late = sentOrKept(new Promise(() => {}));
  vi.advanceTimersByTime(10_000);
  // The real timers return before the steps below, which wait in real time.
  vi.useRealTimers();
  expect(await late).toBe(false);
  defaultConnection().disconnect();
  type("Wants twenty");
  press("Save");
  // The field is emptied as after an answer from the server: a call that is kept counts as success
  // for the writer.
  await eventually(() => expect(field()?.value).toBe(""));
  expect(kept).toEqual([expect.stringContaining("Wants twenty")]);

  const setCurrentLeadId = vi.fn<(leadId: string | null) => void>();
  show(
    <PersonAssignedToComponent
      {...{ organizationId, communityId, setCurrentLeadId }}
      currentPersonId={staff.personId}
      leadPersonId={people.otherMember.personId}
    />,
  );
  press(" Assign myself to this lead");
  // Null closes the details, so whoever assigns a lead offline is not held up either.
  await eventually(() => expect(setCurrentLeadId).toHaveBeenCalledExactlyOnceWith(null));
  // The second call that was kept; the first was the note.
  expect(kept[1]).toContain("assignTo");
});

test("the three lists count live, and a lead that somebody takes changes lists", async () => {
  const [{ _id }] = await site.find(C.LEADS);
  // The first test stored this lead as passive, and the table asks for active ones.
  await site.change(C.LEADS, _id, { type: "ACTIVE", scannedCount: 1 });
  // Records the calls and changes nothing, so the lead stays open throughout the test.
  const openLead = vi.fn<(leadId: string | null) => void>();
  show(
    <LeadsTable
      {...{ organizationId, communityId, styleName, openLead }}
      currentPersonId={staff.personId}
      leadId={_id}
    />,
  );
  // The text of an option holds its count, so one comparison covers titles, order and numbers.
  const lists = () => [...page.querySelectorAll("option")].map(({ textContent }) => textContent);
  await eventually(() =>
    expect(lists()).toEqual(["Unassigned Leads (1)", "My leads (0)", "Other's leads (0)"]),
  );
  // The table starts with the unassigned leads, where this one still belongs.
  await eventually(() => expect(page.querySelectorAll(".lead-row")).toHaveLength(1));
  // From the person's page a link leads back to the leads.
  expect(page.querySelector(".scanDetails_name a")?.getAttribute("href")).toBe(
    `/leads/${organizationId}/people/${member.personId}`,
  );
  // The button belongs to the details, which are drawn because leadId is given.
  press(" Assign myself to this lead");
  await eventually(() =>
    expect(lists()).toEqual(["Unassigned Leads (0)", "My leads (1)", "Other's leads (0)"]),
  );
  // The table still shows the unassigned leads, which this one has left for "My leads".
  await eventually(() => expect(page.querySelectorAll(".lead-row")).toHaveLength(0));
  await eventually(() => expect(openLead).toHaveBeenCalledExactlyOnceWith(null));
});

test("whoever opens a lead from the list goes on in its details, and is back at its row when they close", async () => {
  const [{ _id }] = await site.find(C.LEADS);
  // The test before has assigned the lead; without staff it is back in the list that is shown
  // first.
  await site.change(C.LEADS, _id, { staffAssignedTo: null });
  // The test plays the parent here: openLead does nothing, and a lead opens or closes by drawing
  // again with another leadId.
  const open = (leadId: string | undefined) =>
    show(
      <LeadsTable
        {...{ organizationId, communityId, styleName, leadId }}
        openLead={() => {}}
        currentPersonId={staff.personId}
      />,
    );
  const row = () => page.querySelector<HTMLElement>(".lead-row");
  const focused = () => document.activeElement;
  open(undefined);
  await eventually(() => expect(row()).not.toBeNull());
  row()?.focus();
  open(_id);
  // "Lead" is the label of the details region, so the focus has moved there from the row.
  await eventually(() => expect(focused()?.getAttribute("aria-label")).toBe("Lead"));
  // The event has to bubble, because React listens at the root of what it draws.
  focused()?.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
  // Escape moves the focus and closes nothing: the details are still there for the next step.
  expect(focused()).toBe(row());
  // Puts the focus on something that vanishes with the details. Without useOpenRow it would be
  // lost when they close.
  page.querySelector<HTMLElement>(".leads-app_back")?.focus();
  open(undefined);
  await eventually(() => expect(focused()).toBe(row()));
});

test("whoever has opened another lead before the last one is assigned stays there", async () => {
  const [{ _id }] = await site.find(C.LEADS);
  await site.change(C.LEADS, _id, { staffAssignedTo: null });
  const setCurrentLeadId = vi.fn<(leadId: string | null) => void>();
  show(
    <PersonAssignedToComponent
      {...{ organizationId, communityId, setCurrentLeadId }}
      currentPersonId={staff.personId}
      leadPersonId={member.personId}
    />,
  );
  press(" Assign myself to this lead");
  // Takes the component down while the assignment may still be on its way.
  show(<p>Another lead</p>);
  // The server answers in order.
  expect(await site.find(C.LEADS)).toMatchObject([{ staffAssignedTo: staff.personId }]);
  // The call would carry null and close the lead that was opened meanwhile.
  expect(setCurrentLeadId).not.toHaveBeenCalled();
});

test("an administrator hands a lead to the booth's staff, and is not offered it", async () => {
  await site.signInAs("administrator");
  // Drawn without setCurrentLeadId, which this component does not require.
  show(
    <PersonAssignedToComponent
      {...{ organizationId, communityId }}
      currentPersonId={people.administrator.personId}
      leadPersonId={member.personId}
    />,
  );
  const buttons = () => [...page.querySelectorAll("button")].map(({ textContent }) => textContent);
  await eventually(() => expect(buttons()).toEqual(["Assign to a colleague"]));
  await site.signInAs("staff");
  // Nothing is drawn anew by the test: the same component follows the sign-in and now offers both
  // ways to assign. The tests after this one go on as staff.
  await eventually(() => expect(buttons()).toHaveLength(2));
});

const codeField = () => page.querySelector<HTMLInputElement>("[placeholder='QR Code Text']");

/**
 * Takes the way of somebody who types the code and starts the scanner by hand; beep below imitates
 * a device.
 */
const scan = (code: string): void => {
  typeInto(codeField(), code);
  press("Start scanner");
};

type Place = Readonly<{ staffOrganizationId?: string; meetingIdToCheckIn?: string }>;

/**
 * A component of its own, because hooks need one. useDispatch runs before the check, so the hooks
 * stay the same while the community is still loading and nothing is drawn.
 */
const Scanner = ({ staffOrganizationId = organizationId, meetingIdToCheckIn }: Place) => {
  const community = useCommunity();
  const terms = { dispatch: useDispatch<AppDispatch>(), staffOrganizationId, meetingIdToCheckIn };
  return community && <ScannerWidget community={community} {...terms} />;
};

test("the next badge waits while a note on the last one is not saved, and leaving the page loses none of it", async () => {
  const [{ _id }] = await site.find(C.ORGANIZATIONS_PROFILES);
  await site.change(C.ORGANIZATIONS_PROFILES, _id, { enabledForLeadRetrieval: true });
  show(<Scanner />);
  await eventually(() => expect(document.activeElement).toBe(codeField()));
  // Any media query matches from here on, which makes the page count as a phone's for the next
  // scan.
  vi.stubGlobal("matchMedia", () => ({ matches: true }));
  scan(member.userId);
  // A phone's keyboard goes, and lets its user read the answer.
  expect(document.activeElement).not.toBe(codeField());
  vi.stubGlobal("matchMedia", undefined);
  await eventually(() => expect(field()).not.toBeNull());
  // The code is gone from its field, so the next one is not appended to it.
  expect(codeField()?.value).toBe("");
  type("Wants a quote");
  scan(people.otherMember.userId);
  await eventually(() => expect(page.textContent).toContain("Save your note, or go on without it."));
  // The second badge does not replace what is written about the first person.
  expect(field()?.value).toBe("Wants a quote");
  // Who is moved to another booth meanwhile has not become a lead.
  show(<Scanner staffOrganizationId="another booth" />);
  expect(page.textContent).not.toContain("Your card is with the booth now");
  // Takes the scanner down, as leaving the page does; the one drawn next can know the text just
  // from the draft.
  show(<p>Notifications</p>);
  show(<Scanner />);
  await eventually(() => expect(field()?.value).toBe("Wants a quote"));
  press("Save");
  await eventually(() => expect(field()?.value).toBe(""));
  // Whoever meets them next reads what has been written before.
  scan(member.userId);
  await eventually(() =>
    expect(page.querySelector(".scanDetails_notesText")?.textContent).toContain("Wants a quote"),
  );
});

/**
 * The clock of the imitated keys, in milliseconds. It stands outside beep so that it goes on from
 * call to call and never runs back.
 */
let time = 1e9;

/** A hand scanner types into whatever has the focus, with some milliseconds between the keys. */
function beep(code: string, end = "Enter", pause = 8): void {
  // A second's pause keeps the first key of this badge apart from the last key of the one before.
  time += 1000;
  // The getter reads time whenever it is asked, so a key carries the moment set in the loop. Keys
  // sent by a test would otherwise follow each other with hardly any gap, at whatever pause.
  const clock = vi.spyOn(Event.prototype, "timeStamp", "get").mockImplementation(() => time);
  // The code is split into characters, while the end stays one key: "ab" gives a, b and Enter.
  for (const key of [...code.split(""), end]) {
    time += pause;
    const pressed = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
    // False if a listener has prevented the default, in which case a browser would not type the
    // character either. Without a focused element the key goes to the body.
    const isTyped = (document.activeElement ?? document.body).dispatchEvent(pressed);
    // Text can land in the note or in the code field. With the focus elsewhere there is no place,
    // and the key is just an event.
    const place = [field(), codeField()].find((one) => one && one === document.activeElement);
    if (!isTyped || !place) continue;
    // Sent events type nothing by themselves, so this does it: Enter in the code field starts the
    // scanner, and any other key is appended by its name. Enter in a note would thus add the word
    // "Enter".
    if (key === "Enter" && place === codeField()) press("Start scanner");
    else typeInto(place, place.value + key);
  }
  // Events of later steps have their real times again.
  clock.mockRestore();
}

test("badges of a hand scanner all count, wherever it types, and no note takes their text or goes to the next one", async () => {
  // Takes down the scanner of the test before, so that the next one starts without its last scan.
  show(<p>The booth</p>);
  show(<Scanner />);
  beep(member.userId);
  await eventually(() => expect(field()).not.toBeNull());
  type("Wants ten");
  field()?.focus();
  // The focus is in the note, and this badge ends with Tab in place of Enter.
  beep(people.otherMember.userId, "Tab");
  const question = "Save your note, or go on without it.";
  await eventually(() => expect(page.textContent).toContain(question));
  // None of the badge's characters has reached the note.
  expect(field()?.value).toBe("Wants ten");
  // Leaves out leads that nobody has scanned. Both people are stored, although the page still asks
  // about the note on the first.
  const scanned = (await site.find(C.LEADS)).filter(({ scannedCount }) => scannedCount);
  expect(scanned.map(({ personId }) => personId)).toEqual(
    expect.arrayContaining([member.personId, people.otherMember.personId]),
  );
  press("Save and scan again");
  await eventually(() => expect(page.textContent).not.toContain(question));
  // The field now belongs to the second person, and the saved text has not come along.
  expect(field()?.value).toBe("");
  // People write more slowly.
  field()?.focus();
  // With 150 milliseconds between the keys, and not 8, this counts as writing, and the text goes
  // into the note.
  beep("soon", "Enter", 150);
  expect(field()?.value).toContain("soon");
});

test("about whom somebody at the door has to decide, they are asked until then, also when the next badge is scanned", async () => {
  // Answers in place of the server, at once and with the code as the person's name. Both flags are
  // set, so somebody has to decide about each person.
  const sent = vi.spyOn(scanMethod, "call").mockImplementation(({ decoded = "" }, answer) => {
    const person = { isCheckIn: true, personId: decoded, personFullName: decoded, decoded } as const;
    answer?.(undefined, { ...person, isMissingMembership: true, isMeetingOverCapacity: true });
    return undefined;
  });
  show(<p>The booth</p>);
  show(<Scanner meetingIdToCheckIn="keynote" />);
  for (const code of ["Ann", "Bob"]) beep(code);
  const names = () => [...page.querySelectorAll("p.scanDetails_name")].map(({ textContent }) => textContent);
  // The latest comes first, and Ann still waits below Bob.
  await eventually(() => expect(names()).toEqual(["Bob", "Ann"]));
  press("Next badge");
  // The first button of that name belonged to Bob. Ann stays until somebody has decided about her.
  expect(names()).toEqual(["Ann"]);
  sent.mockRestore();
});

test("who was added to a booth before joining the event can be taken off it", async () => {
  await site.signInAs("staff");
  const awaited = { communityId, organizationId, personId: people.memberElsewhere.personId };
  // Stored directly, without the steps by which staff is added on the page.
  await site.store(C.ORGANIZATIONS_MEMBERSHIPS, awaited);
  const Staff = () => {
    const community = useCommunity();
    return community && <EditStaff {...{ organizationId, community }} currentPersonId={staff.personId} />;
  };
  show(<Staff />);
  const list = () => page.querySelector(".booth-staff_list")?.textContent;
  await eventually(() => expect(list()).toContain("yet to join"));
  // This first click removes nobody yet; it brings up a question.
  settle(() =>
    page
      .querySelector<HTMLElement>("[aria-label='Remove A colleague who has yet to join this event']")
      ?.click(),
  );
  // The first button of the question confirms the removal.
  settle(() => page.querySelector<HTMLElement>(".booth-staff_question button")?.click());
  await eventually(() => expect(list()).not.toContain("yet to join"));
});

test("the page of a lead leads back to the leads", async () => {
  const { personId } = member;
  browserHistory.push(`/leads/${organizationId}/people/${personId}`);
  show(
    <PersonHeader
      {...{ communityId, styleName }}
      widgetConfigId="header"
      page={new Page({ _id: "person", systemPageType: "ATTENDEE_DETAILS" })}
      routeParams={{ organizationId, personId }}
    />,
  );
  const back = () => [...page.querySelectorAll("a")].find((link) => link.textContent.endsWith(" leads list"));
  // The way back from the link that the test of the three lists looks for in the details.
  await eventually(() => expect(back()?.getAttribute("href")).toBe(`/leads/${organizationId}`));
});

test("who has looked in is found by name, and the search stays while nobody is found", async () => {
  const [{ _id }] = await site.find(C.LEADS);
  // Somebody who has visited three times and was never scanned belongs to the passive leads, which
  // the container below is asked for.
  await site.change(C.LEADS, _id, { type: "PASSIVE", scannedCount: 0, visitsCount: 3 });
  show(<OrganizationLeadsContainer organizationId={organizationId} type="PASSIVE" openLead={() => {}} />);
  const rows = () => page.querySelectorAll("tbody tr").length;
  await eventually(() => expect(rows()).toBe(1));
  const search = () => page.querySelector<HTMLInputElement>("input[type=search]");
  typeInto(search(), "nobody of this name");
  await eventually(() => expect(page.textContent).toContain("Nobody was found"));
  // Needs the search field to be there still, although the list is empty; otherwise the first list
  // could not be brought back.
  typeInto(search(), "");
  await eventually(() => expect(rows()).toBe(1));
});

/**
 * Minutes make the order easy to read: at(3, "REQUEST") lies 180,000 milliseconds after the start
 * of the epoch.
 */
const at = (minute: number, kind: LeadInteractionType) => ({
  type: kind,
  createdAt: new Date(minute * 60_000),
});

// In the first case the visit at minute 1 is earliest but not active, and of the two active ones
// the scan at minute 2 comes before the request at minute 3. In the second case nothing is active,
// so the fallback object is returned.
test.each([
  [[at(1, "VISIT"), at(3, "REQUEST"), at(2, "SCANNED")], { type: "SCANNED" }],
  [[at(1, "VISIT"), at(2, "EDIT"), at(3, "ASSIGN_LEAD_TO")], {}],
])("how a lead has first sought contact (%#)", (interactions, found) => {
  expect(getFirstActiveInteraction(interactions)).toMatchObject(found);
});

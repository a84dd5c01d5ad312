/*
 * Runs the note forms and the file download against a test site with a real store and connection.
 * The tests share that site and build on each other: the note stored by the first is changed by
 * the second and third, and the last expects it to be still the only one. Each signs in or goes on
 * as the member signed in before, draws an element, acts on the page and then compares what it
 * shows with what the site has stored.
 */
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import { DownloadFile } from "korvessa-ui/components/shared/download-file";
import { PublicMembershipControl } from "korvessa-ui/components/shared/controls/public-membership-control";
import { LeadNotesInline } from "korvessa-ui/components/shared/notes/lead-inline";
import { MeetingNotesControls } from "korvessa-ui/components/shared/notes/meeting-controls";
import { MeetingNotesInline } from "korvessa-ui/components/shared/notes/meeting-inline";
import { styleNameDefault as styleName } from "korvessa-ui/composers/style-names/style-name-default";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { push } from "korvessa-ui/router/actions";
import { eventually, openPage, settle, typeInto } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { FILE_ACCESS_TYPES, FILESTACK_BASE_URL } from "korvessa-utilities/constants/files";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { Suspense } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { afterAll, expect, test, vi } from "vitest";

const site = await visitSite();
const { people, meetingId, organizationId, communityId } = site;
const { page, draw, close } = openPage(store);
// The page is closed before the site is left, and the promise is returned so that the runner waits
// for it.
afterAll(() => {
  close();
  return site.leave();
});
const Router = withAppRouter({ routes, store })(() => null);
draw(<Router />);
subscribe("extraInitialData", {});

/**
 * Parts that load late show nothing at first, which is why the tests wait for what they look for.
 */
const show = (element: ReactNode): void => draw(<Suspense>{element}</Suspense>);
/**
 * Searches the whole document, as a modal may stand outside the page's own element. It is a
 * function because the field is replaced between steps.
 */
const field = () => document.querySelector("textarea");
const says = (text: string) => eventually(() => expect(document.body.textContent).toContain(text));

const type = (text: string): void => typeInto(field(), text);

/**
 * Does not wait for the answer. The tests do so themselves, by a notice or by the modal closing.
 */
function write(text: string): void {
  type(text);
  settle(() => document.querySelector<HTMLElement>("[data-cy=send-request]")?.click());
}

test("a member keeps notes on a meeting, and finds them again", async () => {
  await site.signInAs("member");
  store.dispatch(push("/people"));
  show(<MeetingNotesInline styleName={styleName} />);
  // Waiting for the absence of a field would succeed at once, before one could have appeared. The
  // pause gives it time to, on a page that belongs to no meeting.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(field()).toBeNull();

  store.dispatch(push(`/meetings/${meetingId}`));
  show(<MeetingNotesInline key="page" styleName={styleName} />);
  await eventually(() => expect(field()?.value).toBe(""));
  write("Ask about prices");
  await says("Notes saved");
  // The array has to match in length too, so this also shows that one note was stored and not
  // several.
  expect(await site.find(C.NOTES)).toMatchObject([
    { meetingId, personId: people.member.personId, notes: "Ask about prices" },
  ]);

  show(<MeetingNotesControls styleName={styleName} />);
  await eventually(() => expect(page.querySelector("a")?.textContent).toBe("Notes"));
  expect(field()).toBeNull();
  settle(() => page.querySelector("a")?.click());
  await eventually(() => expect(field()?.value).toBe("Ask about prices"));
  write("Ask twice");
  // The modal closes only after a successful save, so from here on the site can be asked for the
  // new text.
  await eventually(() => expect(field()).toBeNull());
  const [stored] = await site.find(C.NOTES);
  expect(stored).toMatchObject({ notes: "Ask twice" });
  // They go on in another window. Saved here, the old text would take the place of it.
  await site.change(C.NOTES, stored._id, { notes: "Ask twice, and for a discount" });
  settle(() => page.querySelector("a")?.click());
  await eventually(() => expect(field()?.value).toBe("Ask twice, and for a discount"));
  write("Ask twice");
  await eventually(() => expect(field()).toBeNull());

  // The controls of a page are about the session that is open, also after going on to another one.
  const next = await site.store(C.MEETINGS, { communityId, name: "Next", isPrivate: false });
  show(
    <>
      <PublicMembershipControl styleName={styleName} />
      <MeetingNotesInline styleName={styleName} />
    </>,
  );
  // The same form, without a new key, has to go from "Ask twice" to the empty note of the next
  // meeting when the address changes.
  await eventually(() => expect(field()?.value).toBe("Ask twice"));
  settle(() => store.dispatch(push(`/meetings/${next}`)));
  await eventually(() => expect(field()?.value).toBe(""));
  await eventually(() => expect(page.textContent).toContain("join: Next"));
  store.dispatch(push(`/meetings/${meetingId}`));
});

test("a member who writes the same note on two devices learns of it, and can keep both texts", async () => {
  await site.signInAs("member");
  const [stored] = await site.find(C.NOTES);
  store.dispatch(push(`/meetings/${meetingId}`));
  show(<MeetingNotesInline key="here" styleName={styleName} />);
  await eventually(() => expect(field()?.value).toBe("Ask twice"));
  // Typed but not saved: the note is "Ask on the phone" and its base "Ask twice". The change to
  // "Ask by mail" matches neither, so it is shown as the other text.
  type("Ask on the phone");
  await site.change(C.NOTES, stored._id, { notes: "Ask by mail" });
  await says("Ask by mail");
  // It is not lost with the page either.
  show(<MeetingNotesInline key="again" styleName={styleName} />);
  // The new key mounts another form. It reads the draft together with its base, and so still knows
  // that the stored text is a different one.
  await says("Ask by mail");
  const both = [...page.querySelectorAll("button")].find((button) => button.textContent === "Keep both");
  settle(() => both?.click());
  // Taking the other text also makes it the base, which is why the warning goes although nothing
  // has been saved yet.
  expect(field()?.value).toBe("Ask on the phone\n\nAsk by mail");
  expect(page.querySelector("blockquote")).toBeNull();
});

test("what was left unsaved beside a call is found among the notes of its page", async () => {
  await site.signInAs("member");
  store.dispatch(push(`/meetings/${meetingId}`));
  const controls = <MeetingNotesControls key="page" styleName={styleName} />;
  // Both stand side by side, but the modal is closed, so the only field is that of the inline
  // form.
  show([controls, <MeetingNotesInline key="call" styleName={styleName} />]);
  await eventually(() => expect(field()).not.toBeNull());
  type("Ask about the price");
  // The controls keep their key and with it the state from before the typing. Only opening them
  // fetches the draft that the other form has left.
  show([controls]);
  expect(field()).toBeNull();
  settle(() => page.querySelector("a")?.click());
  await eventually(() => expect(field()?.value).toBe("Ask about the price"));
  // Closed without "Save", they would be missing on the phone.
  settle(() => document.querySelector<HTMLElement>("[role=dialog] [aria-label=Close]")?.click());
  await says("Your notes are not saved yet");
  // Gives one more than the number of notices, which does no harm as only the difference is
  // compared. The first notice may still be there, so its mere presence would prove nothing.
  const times = () => document.body.textContent?.split("Your notes are not saved yet").length ?? 0;
  const before = times();
  settle(() => page.querySelector("a")?.click());
  // Nor does going to another page save them.
  show([]);
  await eventually(() => expect(times()).toBe(before + 1));
  show([controls]);
  settle(() => page.querySelector("a")?.click());
  // This is what is stored already, so the draft goes and nothing counts as unsaved when the modal
  // closes.
  write("Ask by mail");
  await eventually(() => expect(field()).toBeNull());
});

test("staff writes down what a lead has said, and sees what colleagues add", async () => {
  await site.signInAs("staff");
  const { personId } = people.member;
  const terms = { organizationId, personId };
  const colleague = people.otherMember.personId;
  // The lead is assigned to a colleague, and the form has to find it by organization and person
  // alone.
  const _id = await site.store(C.LEADS, { ...terms, staffAssignedTo: colleague, type: "ACTIVE" });
  show(<LeadNotesInline styleName={styleName} talkNowMeeting={{ organizationId, personId, communityId }} />);
  await eventually(() => expect(field()?.value).toBe(""));
  write("Wants ten");
  await says("Note saved");
  const [{ notes }] = await site.find(C.LEADS);
  expect(notes).toMatchObject([{ message: "Wants ten" }]);
  // Adds an entry after the first. The form has nothing unsaved at this point, so it follows the
  // last message.
  await site.change(C.LEADS, _id, { notes: [...notes, { ...notes[0], message: "Wants twelve" }] });
  await eventually(() => expect(field()?.value).toBe("Wants twelve"));

  // What is being written stays when a colleague saves something.
  type("Wants twelve, and a");
  await site.change(C.LEADS, _id, { notes: [{ ...notes[0], message: "Call again" }] });
  // The field already holds the expected text, so checking it right away would pass before the
  // change has arrived. First the client's collection must have it.
  await vi.waitFor(() =>
    expect(getCollection(C.LEADS).findOne(terms)?.notes?.at(-1)?.message).toBe("Call again"),
  );
  settle();
  expect(field()?.value).toBe("Wants twelve, and a");
});

test("a file is saved under its name, and that is noted", async () => {
  await site.signInAs("member");
  const file = { _id: site.fileId, name: "Slides" };
  const link = () => page.querySelector<HTMLAnchorElement>("a");
  const isWaiting = () => page.querySelector(".fa-spin") !== null;
  // For this host the name is put into the address itself, with the space of "a b.pdf" written as
  // "%20".
  show(<DownloadFile file={{ ...file, url: `https://${FILESTACK_BASE_URL}/abc`, filename: "a b.pdf" }} />);
  expect(link()?.getAttribute("href")).toBe(
    `https://${FILESTACK_BASE_URL}/content=t:attachment,f:"a%20b.pdf"/abc`,
  );

  const opened = vi.spyOn(window, "open").mockReturnValue(null);
  // The failing request forces the other way: the file is opened in a window, once, and the
  // waiting ends.
  const fetched = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("No connection"));
  show(
    <DownloadFile file={{ ...file, url: "https://other.example/a.pdf" }}>
      {({ isLoading }) => (isLoading ? "Saving" : "Save")}
    </DownloadFile>,
  );
  settle(() => link()?.click());
  expect([isWaiting(), page.textContent]).toEqual([true, "Saving"]);
  await eventually(() => expect([isWaiting(), page.textContent]).toEqual([false, "Save"]));
  expect(opened).toHaveBeenCalledOnce();
  fetched.mockRestore();
  // The log is written in the background, hence the waiting. It holds the file's name "Slides",
  // not the last part of its address.
  await vi.waitFor(async () =>
    expect(await site.find(C.FILE_ACCESS_LOGS)).toMatchObject([
      { type: FILE_ACCESS_TYPES.DOWNLOAD, fileName: "Slides" },
    ]),
  );
});

test("without a connection nothing is called saved before it is", async () => {
  const saved = () => document.body.textContent?.includes("Notes saved");
  // A notice left by an earlier test would otherwise be taken for one about this note.
  await eventually(() => expect(saved()).toBe(false));
  defaultConnection().disconnect();
  show(
    <OfflineContext value={false}>
      <MeetingNotesInline key="offline" styleName={styleName} />
    </OfflineContext>,
  );
  await eventually(() => expect(field()).not.toBeNull());
  write("From the tunnel");
  await says("You are currently offline");
  // Looked at after the offline notice, when the save has been tried but cannot have been
  // answered. The success notice may come only after reconnecting.
  expect(saved()).toBe(false);
  defaultConnection().reconnect();
  await says("Notes saved");
  expect(await site.find(C.NOTES)).toMatchObject([{ notes: "From the tunnel" }]);
});

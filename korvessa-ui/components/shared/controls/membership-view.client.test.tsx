/*
 * Draws MembershipView and PrivateMembershipView with hand-made records and checks which buttons
 * they offer, which calls a click makes and what the page says when a call fails. The cases share
 * one page, one store and the collections behind them, so records and component state can outlast
 * a draw. Cases that insert fixed ids therefore remove the old records first, and cases that need
 * a fresh component give it a key. Time between clicks is faked through the event's time stamp
 * instead of being waited for.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import Meeting from "korvessa-collections/models/meetings/meeting";
import Membership from "korvessa-collections/models/meetings/membership";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { MembershipView } from "korvessa-ui/components/shared/controls/membership-view";
import { PrivateMembershipView } from "korvessa-ui/components/shared/controls/private-meeting-controls";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { eventually, openPage, settle } from "korvessa-ui/testing";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { expect, test } from "vitest";

openCache();
const { page, draw } = openPage(store);

// Both rules forbid joining, and isAllowed is false, so the button depends on mayLeave alone. That
// asks whether CRUD.DESTROY is forbidden: with [CREATE] it is not and the button shows, with
// [CREATE, DESTROY] it is and the button is gone.
test.each([
  ["is offered to who could not join again", [CRUD.CREATE], true],
  ["is not offered where a rule keeps people", [CRUD.CREATE, CRUD.DESTROY], false],
])("to leave %s", (_, cannot, isOffered) => {
  const communityId = "harbour";
  for (const [collection, fields] of [
    ["permissions-roles", { name: SOURCE_ROLES.NO_ROLE }],
    ["permissions-roles", { name: TARGET_ROLES.MEETINGS_MEMBERSHIP }],
    ["permissions", { cannot, group: GROUPS.MEETINGS }],
  ] as const) {
    // A role takes its name as its id, because the rule's sourceIds and targetIds point to roles
    // by those same names. The rule itself has no name and gets a fixed id.
    const _id = "name" in fields ? fields.name : "rule";
    const { table } = getCollection(collection);
    const about = { sourceIds: [SOURCE_ROLES.NO_ROLE], targetIds: [TARGET_ROLES.MEETINGS_MEMBERSHIP] };
    // The second case uses the same three ids, so the records of the first go before the new ones
    // come. Its rule must replace the earlier one, not stand beside it.
    table.remove({ _id });
    table.insert({ _id, communityId, ...about, ...fields });
  }
  draw(
    <MembershipView
      meeting={new Meeting({ _id: "talk", name: "Talk", communityId })}
      membership={new Membership({ _id: "seat", waitListedAt: new Date() })}
      isLoggedIn
      isAllowed={false}
      styleName={styleNameDefault}
    />,
  );
  // The control can still show a status when nothing may be clicked, so the test looks for the
  // button and not for an empty page.
  expect(page.querySelector("button") !== null).toBe(isOffered);
});

// The rejected promise takes the second path of the component's then: the state under way is
// cleared, and for leaving the reason is shown as a notice. No rule is needed here, since
// isAllowed is true by default and mayLeave is not asked.
test("who cannot leave a session is told why", async () => {
  draw(
    <MembershipView
      meeting={new Meeting({ _id: "talk", name: "Talk" })}
      membership={new Membership({ _id: "seat", waitListedAt: new Date() })}
      isLoggedIn
      removeMembership={() => Promise.reject(new MethodError("not-allowed", "The doors are closed"))}
      styleName={styleNameDefault}
    />,
  );
  settle(() => page.querySelector("button")?.click());
  // The rejection is handled only after the click has returned, hence the waiting. The whole body
  // is searched, so the notice may stand outside the page element.
  await eventually(() => expect(document.body.textContent).toContain("The doors are closed"));
});

test("who has left may join again before the server has answered, but leaves once", () => {
  const done: string[] = [];
  // Notes the call and returns a promise that never settles, so the component stays in the state
  // "under way" for the rest of the test.
  const unanswered = (what: string) => () => {
    done.push(what);
    return new Promise(() => {});
  };
  // Draws without a key, so that the component keeps its state from one press to the next. Mounted
  // anew each time, it would forget that leaving is under way.
  const press = (membership: Membership | null) => {
    draw(
      <MembershipView
        meeting={new Meeting({ _id: "talk", name: "Talk" })}
        membership={membership}
        isLoggedIn
        addMembership={unanswered("join")}
        removeMembership={unanswered("leave")}
        styleName={styleNameDefault}
      />,
    );
    settle(() => page.querySelector("button")?.click());
  };
  const seat = new Membership({ _id: "seat", waitListedAt: new Date() });
  // The first press records "leave". The second finds the same action still under way and does
  // nothing. With null for the membership the action turns into "join", which differs from the one
  // under way, so it goes through.
  for (const membership of [seat, seat, null]) press(membership);
  expect(done).toEqual(["leave", "join"]);
});

test("the second of two quick taps on the button does not take back the first", () => {
  const done: string[] = [];
  const seat = new Membership({ _id: "seat", waitListedAt: new Date() });
  // Taps come at 1000, 1200 and 2000 ms. The first joins, the second comes 200 ms later on what is
  // now the leave button and is dropped, the third comes 800 ms after that and leaves. The key is
  // the same in all three draws, which keeps the component, but sets it apart from the one in the
  // test before, whose join never ends.
  for (const [at, membership] of [[1000, null] as const, [1200, seat] as const, [2000, seat] as const]) {
    draw(
      <MembershipView
        key="taps"
        meeting={new Meeting({ _id: "talk", name: "Talk" })}
        membership={membership}
        isLoggedIn
        addMembership={() => done.push("join")}
        removeMembership={() => done.push("leave")}
        styleName={styleNameDefault}
      />,
    );
    // React listens further up in the document, so the event has to bubble. With detail fixed at
    // 1, only the time stamp tells the taps apart.
    const tap = new MouseEvent("click", { bubbles: true, detail: 1 });
    // The constructor of an event takes no time stamp and the property is read-only, so it is
    // defined on the event itself.
    Object.defineProperty(tap, "timeStamp", { value: at });
    settle(() => page.querySelector("button")?.dispatchEvent(tap));
  }
  expect(done).toEqual(["join", "leave"]);
});

// A membership without roles leaves both labels in their plain form, and the texts of the two
// controls join without a space. Without a membership, and outside a preview, the view draws
// nothing.
test.each([
  ["who is invited answers", new Membership({ _id: "seat" }), "AcceptDecline"],
  ["an administrator who only looks on does not", null, ""],
])("to a private meeting %s", (_, membership, offered) => {
  const meeting = new Meeting({ _id: "lunch", name: "Lunch", isPrivate: true });
  const given = { meeting, membership, updateMembershipRole: () => undefined };
  draw(<PrivateMembershipView {...given} styleName={styleNameDefault} />);
  expect(page.textContent).toBe(offered);
});

test("the second click of two on “Accept” does not decline a private meeting that has come under the pointer", () => {
  // The view calls updateMembershipRole for its buttons while it draws. The key is therefore
  // pushed in the inner function, which runs only when a click gets through.
  const answers: string[] = [];
  // A new key for each press mounts the control anew, so the second click must be recognised by
  // something that outlasts the component's state.
  const press = (at: number, text: string) => {
    draw(
      <PrivateMembershipView
        key={at}
        meeting={new Meeting({ _id: "lunch", name: "Lunch", isPrivate: true })}
        membership={new Membership({ _id: "seat" })}
        isAllowed
        updateMembershipRole={(key) => () => void answers.push(key)}
        styleName={styleNameDefault}
      />,
    );
    const click = new MouseEvent("click", { bubbles: true, detail: 1 });
    Object.defineProperty(click, "timeStamp", { value: at });
    // The text must match exactly, so a span that holds more than this one label is passed over.
    // The click then bubbles up to the handler.
    const control = [...page.querySelectorAll("span")].find(({ textContent }) => textContent === text);
    settle(() => control?.dispatchEvent(click));
  };
  press(5000, "Accept");
  press(5200, "Decline");
  // One second after the first click this counts as a click of its own. The same press at 5200,
  // only 200 ms after "Accept", must leave no answer.
  press(6000, "Decline");
  expect(answers).toEqual(["attendee", "declined"]);
});

// The member's own membership is declined in both cases, and only the other person's role differs.
// If the other still attends, the member may come back and sees "Accept" beside "Declined"; if the
// other has canceled, only "Canceled" is left.
test.each([
  ["since they have declined", "attendee", "AcceptDeclined"],
  ["since whoever had asked for it has called it off", "canceled", "Canceled"],
])("who has declined a private meeting that is off %s", (_, other, offered) => {
  const [communityId, meetingId] = ["harbourHarbour234", "lunch"];
  const [roles, memberships] = [getCollection("meetings-roles"), getCollection("meetings-memberships")];
  // Both cases insert the same role ids and an "as declined" membership, and a membership left
  // from the first case would count as another person in the second.
  for (const { table } of [roles, memberships]) table.remove({});
  for (const key of ["attendee", "canceled", "declined"]) roles.table.insert({ _id: key, communityId, key });
  for (const role of ["declined", other])
    memberships.table.insert({ _id: `as ${role}`, communityId, meetingId, rolesIds: [role] });
  // 3,600,000 ms is one hour, so the meeting lies ahead whenever the test runs.
  const startsAt = new Date(Date.now() + 3_600_000);
  const given = {
    meeting: new Meeting({ _id: meetingId, communityId, isPrivate: true, startsAt, canceledAt: new Date() }),
    membership: memberships.findOne("as declined"),
    updateMembershipRole: () => undefined,
  };
  draw(<PrivateMembershipView {...given} styleName={styleNameDefault} />);
  expect(page.textContent).toBe(offered);
});

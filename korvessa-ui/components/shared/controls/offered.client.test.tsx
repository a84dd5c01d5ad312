/*
 * Draws four controls for the same member and checks that each appears when a permission rule is
 * inserted and vanishes when the rule is removed, without being drawn again. The community, the
 * member and the member's role are set up once and shared. Each case adds its own target role and
 * rule, with ids made from the role's name so that the cases do not collide.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import Community from "korvessa-collections/models/communities/community";
import PeopleProfile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { ScheduleMeetingButton } from "korvessa-ui/components/shared/cards/buttons/schedule-meeting";
import { SendMessageButton } from "korvessa-ui/components/shared/cards/buttons/send-message";
import { WantToMeetButton } from "korvessa-ui/components/shared/cards/buttons/want-to-meet";
import { openPage, settle } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import {
  CRUD,
  GROUPS,
  type PermissionGroup,
  SOURCE_ROLES,
  TARGET_ROLES,
  type TargetRole,
} from "korvessa-utilities/constants/permissions";
import { PermissionGate } from "korvessa-utilities/ui/permission-gate";
import { IntlProvider } from "korvessa-vendor/react-intl";
import type { ReactNode } from "korvessa-vendor/react";
import { afterAll, expect, test } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

const communityId = "harbour";
/**
 * Without these flags mayRequestMeeting and mayWantToMeet refuse before they ask for a rule. The
 * same fields go into the stored record and the model, so both agree.
 */
const fields = { features: ["MEETINGS_PRIVATE", "WANT_TO_MEET"], allowWantToMeetOtherAttendees: true };
getCollection(C.COMMUNITIES).table.insert({ _id: communityId, ...fields });
getCollection(C.PERMISSIONS_ROLES).table.insert({
  _id: "attendee",
  communityId,
  name: SOURCE_ROLES.ATTENDEE,
});
/**
 * The id in rolesIds ties the member to the role inserted above, and the rule below names the same
 * id as its source.
 */
const member = new PeopleProfile({ _id: "maya", communityId, personId: "maya", rolesIds: ["attendee"] });
/**
 * The recipient has another id than the member, since nobody is offered to write to or meet
 * themselves.
 */
const about = {
  community: new Community({ _id: communityId, ...fields }),
  profile: member,
  recipient: new PeopleProfile({ _id: "tomas", communityId, personId: "tomas" }),
  recipientId: "tomas",
  appRouter: { push: () => undefined },
};
const viewer = { personId: "maya", isConnected: true, dispatch: store.dispatch };
const { MEETINGS_PRIVATE_MEMBERSHIP, MESSAGE_PRIVATE, ORGANIZATION_EDIT, WANT_TO_MEET } = TARGET_ROLES;

// Each control is wrapped in a function, which the test then uses as a component.
test.each<readonly [TargetRole, PermissionGroup, () => ReactNode]>([
  [MESSAGE_PRIVATE, GROUPS.MESSAGES, () => <SendMessageButton {...about} />],
  [MEETINGS_PRIVATE_MEMBERSHIP, GROUPS.PRIVATE_MEETINGS, () => <ScheduleMeetingButton {...about} />],
  [
    WANT_TO_MEET,
    GROUPS.PRIVATE_MEETINGS,
    () => <WantToMeetButton {...about} {...viewer} formattedFullNameWithCredentials="Tomas" />,
  ],
  [
    ORGANIZATION_EDIT,
    GROUPS.PAGES,
    () => (
      <PermissionGate
        communityId={communityId}
        source={member}
        action={CRUD.CREATE}
        target={ORGANIZATION_EDIT}
        group={GROUPS.PAGES}
      >
        Manage
      </PermissionGate>
    ),
  ],
])(
  "what %s allows is offered from the moment on when a rule says so, and no longer",
  (name, group, Button) => {
    // The role alone allows nothing: the rule that names it as target comes later, so the first
    // look must find no control.
    getCollection(C.PERMISSIONS_ROLES).table.insert({ _id: name, communityId, name });
    draw(
      <IntlProvider locale="en">
        <Button />
      </IntlProvider>,
    );
    // Read anew at each call. Nothing else on the page has text, so any text means that the
    // control is there.
    const isOffered = () => page.textContent !== "";
    const seen = [isOffered()];
    const { table } = getCollection(C.PERMISSIONS);
    const rule = { communityId, group, can: [CRUD.CREATE], sourceIds: ["attendee"], targetIds: [name] };
    // There is no second draw here; the control has to notice the change in the collection by
    // itself.
    settle(() => table.insert({ _id: `may ${name}`, ...rule }));
    seen.push(isOffered());
    settle(() => void table.remove({ _id: `may ${name}` }));
    // The three looks are before the rule, with it and after its removal.
    expect([...seen, isOffered()]).toEqual([false, true, false]);
  },
);

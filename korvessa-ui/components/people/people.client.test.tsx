/*
 * Tests the list of a meeting's people in a drawn page, and the grouping of people by role as
 * plain data. Both tests share the three profiles made below, and they compare the order of the
 * results as well as their content.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import PeopleProfile from "korvessa-collections/models/people/profile";
import { PeopleList } from "korvessa-ui/components/people/people-list";
import { getPeopleByRole } from "korvessa-ui/containers/widgets/people/people-base";
import { openPage } from "korvessa-ui/testing";
import { expect, test } from "vitest";

openCache();
const { page, draw } = openPage(store);

/**
 * The two ids differ, so matching a membership by _id instead of personId would make the tests
 * fail.
 */
const person = (name: string) =>
  new PeopleProfile({ _id: `profile-${name}`, personId: name, firstName: name, membership: {} });
const [ada, grace, linus] = [person("Ada"), person("Grace"), person("Linus")];

test("each person of a meeting stands there once, with the answer to the invitation where it matters", () => {
  const membership = (personId: string, value: string) => ({
    personId,
    getPrivateMeetingStatus: () => ({ value }),
  });
  const memberships = [membership("Ada", "accepted"), membership("Grace", "declined")];
  const show = (showMembershipStatus: boolean) => {
    // The profiles hold a gap and Ada twice, and Linus has no membership, so one drawing covers
    // all three cases.
    draw(
      <PeopleList
        styleName={(part) => ({ className: part ?? "" })}
        profiles={[ada, undefined, grace, ada, linus]}
        showMembershipStatus={showMembershipStatus}
        memberships={memberships}
      />,
    );
    return [...page.querySelectorAll("li .personInfo")].map(({ textContent }) => textContent);
  };
  // The memberships are passed here as well; it is the flag alone that keeps the answers away.
  expect(show(false)).toEqual(["Ada", "Grace", "Linus"]);
  // Linus has given no answer and stands there with his name only.
  expect(show(true)).toEqual(["Ada Accepted", "Grace Declined", "Linus"]);
});

test("who has two roles stands under both, in the order of the list", () => {
  const roles = [
    { _id: "1", key: "speaker", name: "Speaker" },
    { _id: "2", key: "chair", name: "Chair" },
    { _id: "3", key: "host", name: "Host" },
  ];
  const memberships = [
    { personId: "Grace", rolesIds: ["1"] },
    { personId: "Ada", rolesIds: ["2", "1"] },
    { personId: "Nobody", rolesIds: ["3"] },
  ];
  // Grace's membership comes before Ada's, yet Ada leads among the speakers, since the order is
  // that of the profiles. The groups follow the order of the roles, not that of Ada's rolesIds.
  // "Nobody" matches no profile, which leaves the host's group in place but empty.
  const groups = getPeopleByRole({ memberships, profiles: [ada, grace, linus], roles });
  expect(
    Object.entries(groups).map(([key, { name, profiles }]) => [
      key,
      name,
      profiles.map(({ personId }) => personId),
    ]),
  ).toEqual([
    ["speaker", "Speaker", ["Ada", "Grace"]],
    ["chair", "Chair", ["Ada"]],
    ["host", "Host", []],
  ]);
});

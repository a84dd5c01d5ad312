/*
 * Draws the attribute composers on a page with a signed-in member and checks the props that reach
 * the view. The page is opened and the sign-in awaited while the module loads, because the table
 * of cases asks for ids as it is built. The drawing tests share that visit; the last two tests
 * call the transforms and the form validators directly.
 */
import store from "imports/ui/store";
import { schema } from "korvessa-platform/schema/schema";
import { attributeDataTransform } from "korvessa-ui/containers/attribute/helpers";
import { attributesOfPage } from "korvessa-ui/containers/attributes-group/attributes-group";
import { filterFilledAttributes } from "korvessa-ui/containers/attributes-group/helpers";
import attributesWithLabels from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import attributeById from "korvessa-ui/containers/helpers/profiles/attributes/by-id-data";
import { formValidatorBuilder } from "korvessa-ui/containers/helpers/profiles/attributes/form-validator-builder";
import { showsOf } from "korvessa-ui/containers/testing/drawn";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import { PreviewContext } from "korvessa-ui/contexts/preview";
import { openPage } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

const event = await visitWithPage();
const { id, show } = event;
await event.signInAs("A");

const communityId = id("communityId");
const { MEETINGS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
/**
 * Makes the two props by which attributesOfPage and the composers behind it find their record: the
 * kind of page and the parameters of its route.
 */
const on = (systemPageType: string, routeParams: object) => ({ page: { systemPageType }, routeParams });

type Step = (view: ComponentType<object>) => ComponentType<object>;

/**
 * Expected records are written as short names, and a prop that a case does not name is not
 * checked. Plain arrays must match in length and order; arrayContaining lifts that for the labels
 * of the first case. The topic entry of the meeting names no attributeValue, so its value may be
 * anything.
 */
const cases: readonly (readonly [title: string, composer: Step, given: object, brought: object])[] = [
  [
    "a meeting's attributes with their choices",
    attributesWithLabels({ collectionName: MEETINGS }),
    {},
    {
      attributes: ["track", "topic"],
      labelSets: ["tracks"],
      labels: expect.arrayContaining(["red", "blue"]),
    },
  ],
  [
    "those of private records, in their order",
    attributesWithLabels({ collectionName: PEOPLE_PROFILES, shouldBlock: true }),
    { isPrivate: true },
    { attributes: ["skill"], labels: [] },
  ],
  [
    "not those that a screen leaves out; what the record says counts first",
    attributesWithLabels({ collectionName: PEOPLE_PROFILES }),
    { isPrivate: true, meeting: { isPrivate: false }, ignoreAttributeNames: ["motto"] },
    { attributes: ["skill", "badge"] },
  ],
  [
    "attributes of a type that the parent names",
    attributesByCollectionName({ collectionName: PEOPLE_PROFILES, type: "Rating" }),
    { type: "String", isEditable: true },
    { attributes: ["motto"] },
  ],
  ["an attribute", attributeById(), { attributeId: id("motto") }, { attribute: "motto" }],
  [
    "what a person's page shows of them",
    attributesOfPage(),
    on(TYPES.ATTENDEE_DETAILS, { personId: id("person B") }),
    {
      attributesData: [
        { attribute: "skill", attributeOwner: "B", attributeValue: undefined },
        { attribute: "motto", attributeOwner: "B", attributeValue: "Onward" },
      ],
    },
  ],
  [
    "a meeting's page",
    attributesOfPage(),
    on(TYPES.MEETING_DETAILS, { meetingId: id("talk") }),
    {
      attributesData: [
        { attribute: "track", attributeOwner: "talk", attributeValue: ["red"] },
        { attribute: "topic", attributeOwner: "talk" },
      ],
    },
  ],
  [
    "an organisation's page",
    attributesOfPage(),
    on(TYPES.ORGANIZATION_DETAILS, { organizationId: id("Acme") }),
    { organization: "Acme", profile: "Acme here", attributesData: [] },
  ],
];

test.each(cases)("%s", async (_, composer, given, brought) => {
  const last = show(composer, { communityId, ...given });
  // Data arrives over time, so last is called anew at each try until the props match or the wait
  // runs out.
  await vi.waitFor(() => expect(last()).toMatchObject(brought));
});

test("other pages show none; the preview of a page shows an example", () => {
  // OWNERS has no entry for EVENTS, so the group draws null and the view never receives props.
  expect(show(attributesOfPage(), on(TYPES.EVENTS, {}))()).toBeUndefined();
  const editor = openPage({
    ...store,
    // Reads the real store at each call, so the rest of the state stays current and only preview
    // is replaced.
    getState: () => ({ ...store.getState(), preview: { mode: "desktop" } }),
  });
  const preview = showsOf(event, {
    draw: (group) => editor.draw(<PreviewContext value>{group}</PreviewContext>),
  });
  // The route names no meeting, yet an entry appears: in a preview it is made up, not read from a
  // record.
  expect(preview(attributesOfPage(), on(TYPES.MEETING_DETAILS, {}))()).toMatchObject({
    attributesData: [{ attribute: { label: "Attributes Group" }, attributeValue: "Attributes values here" }],
  });
  editor.close();
});

test("an attribute of a record that is missing has nothing to show", () => {
  expect(attributeDataTransform()({ labels: [], other: 1 })).toEqual({ other: 1 });
  // No attribute is given, so the exception for ratings does not apply and the value alone
  // decides: 0 and an empty array count as unfilled, an array with one entry as filled.
  const filled = [0, false, "", [], ["red"], "text"].map((attributeValue) =>
    filterFilledAttributes({ attributeValue }),
  );
  expect(filled).toEqual([false, false, false, false, true, true]);
});

test("a form checks the fields of its community as well as its own", () => {
  const options = { collectionName: PEOPLE_PROFILES, validateRequiredDynamicAttributes: true };
  const own = schema({ name: String });
  const beside = formValidatorBuilder({ ...options, schema: own });
  expect(Object.keys(beside({}, { communityId }))).toEqual(expect.arrayContaining(["name", "motto"]));
  expect(Object.keys(beside({ name: "B" }, { communityId }))).not.toContain("name");
  // With a key, the errors for the community's fields are nested under it instead of standing
  // beside those of the form's own schema.
  const inside = formValidatorBuilder({ ...options, schema: own, key: "answers" });
  expect(inside({ name: "B", answers: {} }, { communityId })).toMatchObject({
    answers: { motto: expect.any(String) },
  });
  // Even with required fields left empty, omitWhen answering true yields no errors.
  const never = formValidatorBuilder({ ...options, schema: own, omitWhen: () => true });
  expect(never({}, { communityId })).toEqual({});
});

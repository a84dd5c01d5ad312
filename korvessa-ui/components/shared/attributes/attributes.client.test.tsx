/*
 * Draws attribute displays and form fields into a page and compares the text that comes out.
 * Cache, store and page are opened once and shared by the tests, and each drawing takes the place
 * of the one before. Displays get their entries from shown, while fields get plain attributes and
 * small controls passed as customFields.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { setScope } from "imports/ui/actions/auth";
import { Attribute } from "korvessa-ui/components/attribute/attribute";
import { AttributesGroup } from "korvessa-ui/components/attributes-group/attributes-group";
import { answerChecks } from "korvessa-ui/components/shared/attributes/answer-checks";
import { AttributeFields } from "korvessa-ui/components/shared/attributes/attribute-fields";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import { openPage } from "korvessa-ui/testing";
import type { AttributeType } from "korvessa-utilities/constants/attribute-types";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { afterAll, expect, test, vi } from "vitest";

// Imports run before this line, so the empty class is there only for code that looks the name up
// later.
vi.stubGlobal("CSSRuleList", class {});
openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

/**
 * The name doubles as id and label, so a title and its value read as one text, like "mottoOnward".
 * The fields in more are spread last and replace earlier ones of the same name.
 */
const shown = (name: string, type: AttributeType, attributeValue: unknown, more: object = {}) => ({
  attribute: { _id: name, name, label: name, type, isLabel: () => type === "Labels", ...more },
  attributeOwner: {},
  attributeValue,
});

test("a group shows what is filled in, stars in any case, and nothing that is kept from visitors", () => {
  const entries = [
    shown("motto", "String", "Onward"),
    shown("zero", "Number", 0),
    shown("no", "Boolean", false),
    shown("yes", "Boolean", true, { hideTitleFromAppForms: true }),
    shown("stars", "Rating", undefined),
    shown("phone", "PhoneNumber", "+47 1", { displaySignedInUsers: true }),
    shown("secret", "String", "x", { hideFromAppForms: true }),
    shown("untitled", "String", "Text alone", { hideTitleFromAppForms: true }),
    shown("when", "Date", new Date(0)),
    shown("description", "String", "Elsewhere"),
  ];
  draw(<AttributesGroup attributesData={entries} page={{ systemPageType: TYPES.MEETING_DETAILS }} />);
  // Five of the ten entries remain, in their order. Here 0 and false count as not filled in, and
  // phone needs a signed-in user. "yes" keeps its title despite hideTitleFromAppForms because
  // Boolean sets displayTitle itself; a Date has no display, so the fallback text stands there.
  expect([...page.querySelectorAll("section")].map(({ textContent }) => textContent)).toEqual([
    "mottoOnward",
    "yesYes",
    "stars",
    "Text alone",
    "[no component found]",
  ]);
});

test("a field on its own has a title where there is something below it, and links can be buttons", () => {
  const config = { displayTitle: true };
  const titleOf = (entry: ReturnType<typeof shown>): string | undefined => {
    draw(<Attribute {...entry} widgetConfig={config} />);
    return page.querySelector("h4")?.textContent;
  };
  // Unlike in the group, 0 counts as something to show here and gets its title; an empty text or
  // list does not.
  expect(titleOf(shown("empty", "String", ""))).toBeUndefined();
  expect(titleOf(shown("none", "Labels", []))).toBeUndefined();
  expect(titleOf(shown("zero", "Number", 0))).toBe("zero");
  expect(titleOf(shown("stars", "Rating", undefined))).toBe("stars");

  const communityId = "community23456789";
  CommunitiesCollection.table.insert({ _id: communityId, domain: "fair.example" });
  store.dispatch(setScope({ communityId }));
  draw(<Attribute {...shown("site", "Links", ["https://example.com"], { displayAsButton: true })} />);
  expect(page.querySelector("a")?.className).toContain("button");
});

/**
 * Object() turns a missing field into an empty object, so reading autoFocus cannot fail. Without
 * focus the text ends in a space, as in "profile.motto Motto ".
 */
const Own = ({ name, label, field }: AttributeFieldProps) => (
  <i>{[name, label, Object(field).autoFocus ? "first" : ""].join(" ")}</i>
);
const Other = ({ name }: AttributeFieldProps) => <b>{name}</b>;

test("fields stand in their groups; a form can bring its own for a type or for one place", () => {
  const attributes = [
    { _id: "1", name: "title", label: "Title", type: "String", group: "Basics" },
    { _id: "2", name: "born", label: "Born", type: "Date", group: "More" },
    { _id: "3", name: "motto", label: "Motto", group: "Basics" },
    { _id: "4", name: "tags", label: "Tags", type: "Labels", labelSetId: "S", group: "More" },
    { _id: "5", name: "rank", label: "Rank", type: "String", group: "More", hideFromAppForms: true },
  ] as const;
  const customFields = { String: Own, "profile._labels.S": Other };
  draw(<AttributeFields attributes={attributes} customFields={customFields} autoFocus className="group" />);
  const groups = [...page.querySelectorAll(".group")].map(({ textContent }) => textContent);
  // motto has no type and is treated as String, so Own draws it; born finds no control for Date
  // and becomes " empty "; rank is hidden. Only title, the first member of the first group, gets
  // the focus.
  expect(groups).toEqual([
    "Basicsprofile.title Title firstprofile.motto Motto ",
    "More empty profile._labels.S",
  ]);
  draw(
    <AttributeFields
      attributes={attributes.slice(0, 1)}
      customFields={{ default: Other, String: Other }}
      formPrefix=""
    />,
  );
  expect(page.textContent).toBe("title");
});

// checkKey falls back to the label set, which gives the keys S and T. Under one shared key the
// later, optional check would replace the required one, and the text would be "fine fine ".
test("labels that have to be chosen ask for it, though their attribute has no name", () => {
  const attributes = [
    { _id: "1", label: "Diet", type: "Labels", labelSetId: "S" },
    { _id: "2", label: "Tags", type: "Labels", labelSetId: "T", optional: true },
  ] as const;
  const Labels = ({ validate }: AttributeFieldProps) => <i>{validate?.([], {}) ? "missing" : "fine"} </i>;
  draw(
    <AttributeFields
      attributes={attributes}
      validations={answerChecks(attributes)}
      customFields={{ Labels }}
    />,
  );
  expect(page.textContent).toBe("missing fine ");
});

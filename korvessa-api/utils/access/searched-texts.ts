import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice, Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import {
  ATTRIBUTE_TYPE_LABELS,
  SEARCH_CACHE_FIELD,
  SEARCH_CACHE_VALUE_FIELD,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IDENTITY_TAG } from "korvessa-utilities/constants/searchable";
import { namesOnlyFieldsOf } from "korvessa-utilities/lib/query-builder/named-fields";
import { partition } from "korvessa-vendor/lodash";

const { ACCOUNTS, COMMUNITIES, LABELS, MEETINGS, PEOPLE_PROFILES, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

/** What records are found by that have no attributes of a community's own. */
const FIELDS: Readonly<Partial<Record<string, readonly string[]>>> = {
  [ACCOUNTS]: ["companyName"],
  [COMMUNITIES]: ["_id", "name", "slug", "domain"],
};

type Place = Readonly<{ name: string | null; communityId: string | undefined; fields: FieldChoice }>;

/** For a condition on a text the alternatives that this reader gets; nothing when they get all that can be searched. */
type Alternatives = ((condition: unknown) => readonly Selector[]) | undefined;

const gets = (fields: FieldChoice, name: string): boolean =>
  namesOnlyFieldsOf(fields, { excludeBlank: [name] });

/** The entries that say who or what somebody looks for: the record itself, or those who speak in a session. */
const ofNames = (name: string | null): Selector =>
  name === MEETINGS ? { ref: PEOPLE_PROFILES } : { tags: IDENTITY_TAG };

function alternativesFor({ name, communityId, fields }: Place): Alternatives {
  if (gets(fields, SEARCH_CACHE_VALUE_FIELD)) return undefined;
  const fixed = FIELDS[name ?? ""];
  if (fixed) return (condition) => fixed.map((field) => ({ [field]: condition }));
  const attributes = getCollection(PROFILES_ATTRIBUTES).find({ communityId, collectionName: name }).fetch();
  const [open, closed] = partition(
    attributes,
    (attribute) => !attribute.displaySignedInUsers && gets(fields, attribute.name ?? ""),
  );
  // Records are found for a while by what stands in a field that is no longer searched.
  if (closed.length === 0) return undefined;
  const searched = open.filter(({ isSearchable }) => isSearchable);
  const [ofLabels, others] = partition(searched, ({ type }) => type === ATTRIBUTE_TYPE_LABELS);
  const labelSetsIds = ofLabels.flatMap(({ labelSetId }) => labelSetId ?? []);
  return (condition): readonly Selector[] => [
    { [SEARCH_CACHE_FIELD]: { $elemMatch: { value: condition, ...ofNames(name) } } },
    ...others.flatMap(({ name: field }) => (field ? [{ [field]: condition }] : [])),
    {
      labelsIds: {
        $in: getCollection(LABELS)
          .find({ communityId, labelSetId: { $in: labelSetsIds }, name: condition }, { fields: { _id: 1 } })
          .map(({ _id }) => _id),
      },
    },
  ];
}

/** The conditions on the texts by which a record is found. Those that say who somebody is all may search in. */
const conditionsOnTexts = (selector: Selector): unknown[] =>
  Object.entries(selector).flatMap(([name, condition]) => {
    if (name === SEARCH_CACHE_VALUE_FIELD) return [condition];
    const element = name === SEARCH_CACHE_FIELD && isFields(condition) ? condition["$elemMatch"] : undefined;
    return isFields(element) && element["tags"] !== IDENTITY_TAG ? [element["value"]] : [];
  });

const searchesTexts = (selector: Selector): boolean =>
  conditionsOnTexts(selector).length > 0 ||
  Object.entries(selector).some(
    ([name, condition]) =>
      name.startsWith("$") && [condition].flat().some((part) => isFields(part) && searchesTexts(part)),
  );

/** Only what somebody types: that a text equals another, or comes after it, would tell what stands there. */
const isTyped = (condition: unknown): boolean =>
  isFields(condition) &&
  Object.keys(condition).every((operator) => ["$contains", "$startsWith", "$regex"].includes(operator));

function narrowed(selector: Selector, alternatives: NonNullable<Alternatives>): Selector {
  const inside = Object.entries(selector).map(([name, condition]) => [
    name,
    name.startsWith("$") && Array.isArray(condition)
      ? condition.map((part: unknown) => (isFields(part) ? narrowed(part, alternatives) : part))
      : condition,
  ]);
  const wanted: Selector = Object.fromEntries(inside);
  const onTexts = conditionsOnTexts(selector);
  if (onTexts.length === 0) return wanted;
  if (!onTexts.every(isTyped)) return { _id: { $in: [] } };
  return { $and: [wanted, ...onTexts.map((condition) => ({ $or: alternatives(condition) }))] };
}

/**
 * What a search looks in is what its reader gets. The texts by which a record is found also repeat what only members
 * see, or administrators: whoever does not get them all searches in those fields that they get.
 */
export function inReadableTexts(selector: Selector, place: Place): Selector {
  const alternatives = searchesTexts(selector) ? alternativesFor(place) : undefined;
  return alternatives ? narrowed(selector, alternatives) : selector;
}

import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { SOUGHT_CONTACT_SELECTOR } from "korvessa-collections/collections/leads/helpers";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ParamBuilder, Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";
import { partition } from "korvessa-vendor/lodash";

/** Whether an entry of the search asks for a text anywhere. */
const isText = (entry: unknown): boolean =>
  isFields(entry) && (entry["field"] === SEARCH_ALL_FIELD || entry["fieldKey"] === SEARCH_ALL_FIELD);

const entriesOf = ({ searchBy }: Terms): readonly unknown[] => (Array.isArray(searchBy) ? searchBy : []);

/** Whether the answer depends on more than the terms. */
export const asksForText = (terms: Terms): boolean => entriesOf(terms).some(isText);

/**
 * A lead holds no text. Who types one finds the leads whose people are found by it, as in the list of people; those who
 * hide only when they have sought contact.
 */
export const byPersonTextBuilder: ParamBuilder<{ searchBy?: readonly object[] | undefined }> = (terms) => {
  const [texts, others] = partition(entriesOf(terms), isText);
  const byFields = searchByFieldBuilder({ searchBy: others });
  const people = searchByFieldBuilder({ searchBy: texts });
  if (!byFields || !people) return false;
  // Nothing has been typed yet.
  if (Object.keys(people).length === 0) return byFields;
  const { communityId } = terms;
  const found = (isVisible: Selector) => ({
    $in: getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
      .find(
        { $and: [people, { communityId, removedAt: null, "membership.isVisible": isVisible }] },
        { fields: { personId: 1 } },
      )
      .map(({ personId }) => personId),
  });
  const $or = [
    { personId: found({ $ne: false }) },
    { personId: found({ $eq: false }), ...SOUGHT_CONTACT_SELECTOR },
  ];
  return { ...byFields, $and: [byFields["$and"] ?? [], { $or }].flat() };
};

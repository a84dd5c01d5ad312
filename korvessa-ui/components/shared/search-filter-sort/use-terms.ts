/*
 * Holds what a list is searched and sorted by, and hands out functions that change it. The given
 * terms first get their label set ids turned into keys, so that everything after that compares
 * keys. Each change builds the next terms or sorts and passes them to one reporting step, which
 * combines the terms, stores both and calls onSearch with the same values. The flag for matching
 * all filters or any is kept apart, because it must survive when the terms are replaced.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import type { CurrentAttribute } from "korvessa-ui/components/shared/search-filter-sort/attribute";
import {
  combineTerms,
  isCombinable,
  termFor,
  withTerm,
} from "korvessa-ui/components/shared/search-filter-sort/terms";
import { useGiven } from "korvessa-ui/hooks/use-given";
import { textOf } from "korvessa-utilities/common/operation";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { ATTRIBUTE_TYPE_LABELS_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { useState } from "korvessa-vendor/react";

export type Terms = readonly SearchTerm[];
export type Sorts = readonly Sort[];

type Options = Readonly<{
  attributes: readonly ListAttribute[];
  searchBy: Terms;
  defaultSorts: Sorts;
  onSearch: (search: Readonly<{ filters: Terms; sorts: Sorts }>) => void;
  /** Where the text is searched for. */
  textField: string;
  nonDisjunctionalFields: readonly string[];
}>;

/** People with equal jobs stay in the order of their names. */
const NAMES: readonly string[] = ["lastName", "firstName", "name"];

/** The links of labels name the label's set by its id, the bar by its key. */
function withSetKey(term: SearchTerm): SearchTerm {
  // Only terms on the labels field with a fieldKey are looked up; a term whose set is not found
  // keeps the fieldKey it came with.
  const isOfLabels = term.field === ATTRIBUTE_TYPE_LABELS_FIELD && term.fieldKey;
  const labelSet = isOfLabels
    ? getCollection(COLLECTIONS_NAMES.LABEL_SETS).findOne(term.fieldKey)
    : undefined;
  return labelSet ? { ...term, fieldKey: labelSet.key } : term;
}

/** What a list is searched, filtered and sorted by, and how that is changed. Each change is reported at once. */
export function useTerms({
  attributes,
  searchBy,
  defaultSorts,
  onSearch,
  textField,
  nonDisjunctionalFields,
}: Options) {
  const [ownTerms, setTerms] = useGiven(searchBy);
  const terms = ownTerms.map(withSetKey);
  const [sorts, setSorts] = useGiven(defaultSorts);
  // Worked out on the first render only, so a later searchBy does not change it. It starts as true
  // when no term is disjunctive, which includes an empty list.
  const [areCombined, setAreCombined] = useState(() => !searchBy.some(({ disjunctive }) => disjunctive));

  const always = [...nonDisjunctionalFields, textField];
  /** A record has one track but several tags: only of tags can all be asked for. */
  const canHaveSeveral = ({ fieldKey }: SearchTerm): boolean => {
    // Terms carry the key of a label set while attributes carry its id, hence the lookup before
    // comparing.
    const labelSets = getCollection(COLLECTIONS_NAMES.LABEL_SETS);
    return attributes.some(
      ({ allowMultiple, labelSetId }) =>
        allowMultiple && labelSetId && labelSets.findOne(labelSetId)?.key === fieldKey,
    );
  };

  // The combined argument exists for combine: a state that was just set is not visible until the
  // next render, so areCombined would still hold the old choice there.
  const report = (nextTerms: Terms, nextSorts: Sorts, combined = areCombined): void => {
    const filters = combineTerms(combined, nextTerms, always, canHaveSeveral);
    setTerms(filters);
    setSorts(nextSorts);
    onSearch({ filters, sorts: nextSorts });
  };

  return {
    terms,
    sorts,
    areCombined,
    isCombinable: isCombinable(terms, always),
    text:
      textOf(
        terms.find(({ fieldKey }) => fieldKey === textField),
        "value",
      ) ?? "",
    search: (value: string): void => {
      const term = { fieldKey: textField, field: textField, comparator: COMPARATOR_OPERATOR.REGEX, value };
      report(withTerm(terms, term), sorts);
    },
    filter: (value: unknown, attribute: CurrentAttribute): void =>
      report(withTerm(terms, termFor(attribute, value)), sorts),
    toggleSort: ({ name }: CurrentAttribute): void => {
      if (!name) return;
      const [first] = sorts;
      // Only the leading sort can be reversed. From lastName and firstName ascending, choosing
      // "company" gives company ascending, lastName, firstName; choosing it again makes company
      // descending, and a third time ascending. Former sorts other than the name fields are
      // dropped.
      const isReversed = first?.field === name && first.order === SORT_ORDER.ASCENDING;
      const sort = { field: name, order: isReversed ? SORT_ORDER.DESCENDING : SORT_ORDER.ASCENDING };
      report(terms, [sort, ...sorts.filter(({ field }) => field !== name && NAMES.includes(field))]);
    },
    /** Whether records must match all filters, or any of them. */
    combine: (combined: boolean): void => {
      setAreCombined(combined);
      report(terms, sorts, combined);
    },
    // Empties the terms, the searched text included, but keeps the sorts and the choice between
    // all and any.
    reset: (): void => report([], sorts),
  };
}

export type TermsState = ReturnType<typeof useTerms>;

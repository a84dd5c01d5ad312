/*
 * Defines the three lists into which a booth's leads are divided, and how their interactions are
 * read. FILTER_OPTIONS ties a list's value to its title and its count; getPersonFilter turns that
 * value into a staff condition, which serves the rows and the counts alike. The rest looks up how
 * an interaction is shown and finds the earliest one that counts as active.
 */
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useCounts } from "korvessa-ui/hooks/use-counts";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { LeadInteraction } from "korvessa-utilities/constants/leads";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { minBy } from "korvessa-vendor/lodash";

type PersonId = string | null | undefined;

/** The lists of a booth's leads, by who looks after them. */
export const FILTER_OPTIONS = {
  UNASSIGNED_LEADS: { title: "Unassigned Leads", counts: "unassignedLeadsCounts", value: 0 },
  ASSIGNED_TO_ME: { title: "My leads", counts: "assignedToMeCounts", value: 1 },
  ASSIGNED_TO_OTHERS: { title: "Other's leads", counts: "assignedToOthersCounts", value: 2 },
} as const;

/**
 * Derived from the options, so a further list does not compile until useLeadsCounts counts it too.
 */
type CountsKey = (typeof FILTER_OPTIONS)[keyof typeof FILTER_OPTIONS]["counts"];

export type LeadsCounts = Readonly<Record<CountsKey, number>>;

/**
 * 1 gives "assignedToMeCounts"; a value without a list, such as 7, gives undefined.
 */
export const getFilterOptionsCountsByValue = (value: number): CountsKey | undefined =>
  Object.values(FILTER_OPTIONS).find((option) => option.value === value)?.counts;

/** The search terms of a list; none for a value that stands for no list. */
export function getPersonFilter(value: number, currentPersonId: PersonId): Readonly<Record<string, unknown>> {
  const { UNASSIGNED_LEADS, ASSIGNED_TO_ME, ASSIGNED_TO_OTHERS } = FILTER_OPTIONS;
  // In Mongo's query language null also matches a missing field, so leads that never had any staff
  // are found as well.
  if (value === UNASSIGNED_LEADS.value) return { staffAssignedTo: null };
  if (value === ASSIGNED_TO_ME.value) return { staffAssignedTo: currentPersonId };
  // Somebody, but not the current person: of three leads assigned to A, to B and to nobody, A
  // finds here the one of B.
  if (value === ASSIGNED_TO_OTHERS.value)
    return { staffAssignedTo: { $exists: true, $nin: [null, currentPersonId] } };
  return {};
}

type Terms = Readonly<Record<string, unknown> & { currentPersonId: PersonId }>;

/**
 * Takes currentPersonId out of the terms, as it is no search term itself and just shapes the staff
 * condition. This is a hook, so useLeadsCounts calls it for the lists in a fixed order.
 */
function useCount({ currentPersonId, ...terms }: Terms, value: number): number {
  return useCounts({
    collection: COLLECTIONS_NAMES.LEADS,
    reactiveCounts: true,
    // The staff condition comes last and wins over a staffAssignedTo among the terms.
    getDefaultTerms: () => ({ ...terms, ...getPersonFilter(value, currentPersonId) }),
  }).filterCount;
}

/** How many leads the terms find in each list. */
export const useLeadsCounts = (terms: Terms): LeadsCounts => ({
  unassignedLeadsCounts: useCount(terms, FILTER_OPTIONS.UNASSIGNED_LEADS.value),
  assignedToMeCounts: useCount(terms, FILTER_OPTIONS.ASSIGNED_TO_ME.value),
  assignedToOthersCounts: useCount(terms, FILTER_OPTIONS.ASSIGNED_TO_OTHERS.value),
});

type Interaction = RecordIn<"leads">["interactions"][number];

/**
 * A Map knows nothing but its entries, whereas a plain object would also answer to an inherited
 * name such as "constructor".
 */
const KINDS: ReadonlyMap<string, LeadInteraction> = new Map(Object.entries(LEAD_INTERACTIONS_TYPES));

/** How a kind of interaction is shown. */
export const interactionOf = (type: string): LeadInteraction | undefined => KINDS.get(type);

const { REQUEST, SCANNED, SELF_SCANNED, TALK_NOW } = LEAD_INTERACTIONS_TYPES;
/**
 * Holds the values of the kinds, while KINDS goes by their keys. Both are asked with the type of
 * an interaction, so key and value of a kind have to agree.
 */
const ACTIVE: ReadonlySet<string> = new Set(
  [REQUEST, SCANNED, SELF_SCANNED, TALK_NOW].map(({ value }) => value),
);

/** How a lead has first sought contact; an empty object for who has only looked. */
export const getFirstActiveInteraction = (interactions: readonly Interaction[] = []): Partial<Interaction> =>
  minBy(
    interactions.filter(({ type }) => ACTIVE.has(type)),
    ({ createdAt }) => Number(createdAt),
  ) ?? {};

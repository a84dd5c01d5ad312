import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { administers, findPersonId, findProfile } from "korvessa-api/utils/access/standing";
import type { Scope } from "korvessa-utilities/common/scoped";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

type Asker = Readonly<{ userId: string | null; communityId: string | undefined }>;

/** A connection asks it for each of its subscriptions and calls, and seldom gets another answer. */
const standings = new SharedAnswer(({ userId, communityId }: Asker) => {
  const personId = findPersonId(userId);
  const profile = findProfile(personId, communityId);
  const organizationId = profile?.["staffOrganizationId"];
  return {
    personId,
    profileId: profile?._id,
    isMember: profile !== undefined,
    isAdministrator: administers(profile),
    organizationId: typeof organizationId === "string" ? organizationId : undefined,
  };
});

type Person = Readonly<{ personId: string; communityId: string }>;

const agendas = new SharedAnswer(({ personId, communityId }: Person) =>
  textsOf(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS, { personId, communityId, removedAt: null }, "meetingId"),
);

/** Who asks for documents, and where. All of it comes from the connection and from stored documents. */
export class Viewer {
  readonly communityId: string | undefined;
  readonly accountId: string | undefined;
  readonly personId: string | undefined;
  /** Of their profile in the community. */
  readonly profileId: string | undefined;
  readonly isAdministrator: boolean;
  readonly isMember: boolean;
  /** Staff of this organisation. */
  readonly organizationId: string | undefined;

  constructor(
    { communityId, accountId }: Scope,
    readonly userId: string | null,
  ) {
    this.communityId = communityId ?? undefined;
    this.accountId = accountId ?? undefined;
    const standing = standings.of({ userId, communityId: this.communityId });
    this.personId = standing.personId;
    this.profileId = standing.profileId;
    this.isMember = standing.isMember;
    this.isAdministrator = standing.isAdministrator;
    this.organizationId = standing.organizationId;
  }

  /** The meetings in whose list of participants they stand. */
  get meetingsIds(): readonly string[] {
    const { personId, communityId } = this;
    return personId && communityId ? agendas.of({ personId, communityId }) : [];
  }
}

/** In the admin site everything but signing in is for administrators of the community. */
export function requireAdministratorInAdminSite({ isAdministrator: isAllowed }: Viewer): void {
  if (isAdmin && !isAllowed)
    throw new MethodError(PERMISSION_DENIED_ERROR, "Only administrators may see this.");
}

/** The distinct texts that stored documents hold in a field, for rules: nobody is asked whether they may read them. */
export const textsOf = (collection: CollectionName, selector: Selector, field: string): string[] =>
  textsIn(
    getCollection(collection)
      .find(selector, { fields: { [field]: 1 } })
      .documents(),
    field,
  );

/** What a path leads to, through all elements of the lists on its way. */
const valuesAt = (value: unknown, [name, ...rest]: readonly string[]): unknown[] =>
  [value]
    .flat()
    .flatMap((one) => (name === undefined ? one : isFields(one) ? valuesAt(one[name], rest) : []));

/** The distinct texts in a field, or in the lists that it holds; in one order, so that equal queries are one. */
export const textsIn = (documents: readonly Readonly<Record<string, unknown>>[], field: string): string[] =>
  [...new Set(valuesAt(documents, field.split(".")))].filter((value) => typeof value === "string").toSorted();

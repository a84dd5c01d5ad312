import { toCell } from "korvessa-utilities/common/csv";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import type Community from "korvessa-collections/models/communities/community";
import type Person from "korvessa-collections/models/people/person";
import Profile from "korvessa-collections/models/people/profile";
import type User from "korvessa-collections/models/users/user";
import { INNER_FIELD_SEPARATOR } from "korvessa-importer/server/exporter/constants";
import type { PeopleMapper } from "korvessa-importer/server/exporter/mappers";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import {
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_RICH_TEXT,
} from "korvessa-utilities/constants/attribute-types";
import { memberOf } from "korvessa-utilities/common/operation";
import { toString } from "korvessa-vendor/lodash";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABELS, PEOPLE, PEOPLE_PROFILES, PROFILES_ATTRIBUTES, USERS } = COLLECTIONS_NAMES;

/** A column for something that a community has added to its records. */
export type AttributeField = Readonly<{
  field: string | undefined;
  friendlyName: string | undefined;
  labelSetId: string | undefined;
  type: string | undefined;
  surveyId: string | undefined;
  /** By which its value is read: label attributes have no name. */
  key: string;
}>;

/** Reads a column's value from a stored document or its record. */
export type ValueReader = (document: Document | Profile) => unknown;

export const attributeFieldMapper = ({
  _id,
  name,
  label,
  labelSetId,
  type,
  surveyId,
}: Attribute): AttributeField => ({
  field: name,
  friendlyName: label,
  labelSetId,
  type,
  surveyId,
  key: name ?? _id,
});

type Wanted = Readonly<{
  communityId: string;
  collectionName: CollectionName;
  isUsedForPrivateItems?: boolean;
  isVisibleAppExport?: boolean;
}>;

/** The columns of a community's own fields, in their order. */
export const getAttributeFields = ({
  communityId,
  collectionName,
  isUsedForPrivateItems = false,
  isVisibleAppExport = false,
}: Wanted): AttributeField[] =>
  getCollection(PROFILES_ATTRIBUTES)
    .find(
      {
        communityId,
        collectionName,
        ...(isUsedForPrivateItems && { isUsedForPrivateItems }),
        ...(isVisibleAppExport && { isVisibleAppExport }),
      },
      { sort: { position: 1 } },
    )
    .map(attributeFieldMapper);

const joinValues = (values: readonly unknown[]): string => values.join(INNER_FIELD_SEPARATOR);

/** So that an import tells a comma or semicolon inside of a value from one between two. */
export const joinMarked = (values: readonly unknown[]): string =>
  joinValues(values.map((value) => toString(value).replaceAll(/[,;]/g, String.raw`\$&`)));

/**
 * How the columns are read, by their keys, and several values made one text. The community's labels are looked up once
 * for all of them.
 */
export function getAttributeFieldMapper(
  fields: readonly AttributeField[],
  communityId: string,
  collectionName: CollectionName,
  join = joinValues,
): Record<string, ValueReader> {
  const labels = getCollection(LABELS).find({ communityId, collectionName }).fetch();
  const readLabels =
    (labelSetId: string | undefined): ValueReader =>
    (document) => {
      const labelsIds = memberOf(document, "labelsIds");
      return Array.isArray(labelsIds)
        ? join(
            labels
              .filter(
                (label) => label.labelSetId === labelSetId && label.name && labelsIds.includes(label._id),
              )
              .map(({ name }) => name),
          )
        : "";
    };
  return Object.fromEntries(
    fields.map(({ key, labelSetId, type }): [string, ValueReader] => {
      if (type === ATTRIBUTE_TYPE_LABELS) return [key, readLabels(labelSetId)];
      if (type === ATTRIBUTE_TYPE_RICH_TEXT) return [key, (document) => memberOf(document, key)];
      return [
        key,
        (document) => {
          const value = memberOf(document, key);
          return Array.isArray(value) ? join(value) : value;
        },
      ];
    }),
  );
}

export const transformPeopleMapperValue = (
  mapper: PeopleMapper | undefined,
  community: Community,
): ValueReader | undefined =>
  mapper &&
  ((document) =>
    mapper(
      document instanceof Profile ? document : new Profile(document, getCollection(PEOPLE_PROFILES)),
      community,
    ));

export const getHeader = (columns: readonly Readonly<{ friendlyName?: string | undefined }>[]): string[] =>
  columns.map(({ friendlyName = "" }) => toQuoted(friendlyName));

/** A header is always quoted; what could end it early, or begin a formula, is taken care of as in any cell. */
function toQuoted(text: string): string {
  const cell = toCell(text);
  return cell.startsWith('"') ? cell : `"${cell}"`;
}

export const getPeople = (personIds: readonly string[]): Person[] =>
  getCollection(PEOPLE)
    .find({ _id: { $in: [...personIds] } }, { fields: { userId: 1 } })
    .fetch();

export const getUsers = (people: readonly Pick<Person, "userId">[]): User[] =>
  getCollection(USERS)
    .find({ _id: { $in: people.map(({ userId }) => userId) } }, { fields: { emails: 1 } })
    .fetch();

export const getProfiles = (communityId: string, personIds: readonly string[]): Profile[] =>
  getCollection(PEOPLE_PROFILES)
    .find({ communityId, personId: { $in: [...personIds] } })
    .fetch();

export const emailMapper = (user: Pick<User, "emails"> | undefined): string | undefined =>
  user?.emails?.[0]?.address;

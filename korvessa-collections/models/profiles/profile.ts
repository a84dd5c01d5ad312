import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type Label from "korvessa-collections/models/labels/label";
import type {
  Identified,
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IDENTITY_TAG } from "korvessa-utilities/constants/searchable";

type Profile = Identified & {
  communityId: string;
  labelsInLabelSetId(labelSetId: string): Label[];
  toSearchCacheEntry(options?: Readonly<Fields>): SearchEntry[];
};

const joined = (values: readonly unknown[]): string => values.flat().filter(Boolean).join(" ");

const isLabels = ({ type }: Attribute): boolean => type === ATTRIBUTE_TYPE_LABELS;

/** What a record holds in these fields as one text, and then the names of its labels. */
export function textOfFields(
  record: Pick<Profile, "labelsInLabelSetId">,
  attributes: readonly Attribute[],
): string {
  const values = attributes
    .filter((each) => !isLabels(each))
    .map(({ name }) => name && Object.hasOwn(record, name) && Reflect.get(record, name));
  const labels = attributes
    .filter(isLabels)
    .map(({ labelSetId }) => joined(labelSetId ? record.labelsInLabelSetId(labelSetId) : []));
  return joined([...values, ...labels]);
}

/** What people and organisations have in common as they take part in a community, which gives them fields of its own. */
const profile =
  () =>
  <Base extends ClassOf<Profile>>(base: Base) =>
    class ProfileBase extends base {
      /** The community's own fields for records like this one. */
      attributes(selector: Selector = {}): Attribute[] {
        const { collectionName, communityId } = this;
        return getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findFetch({
          ...selector,
          collectionName,
          communityId,
        });
      }

      buildSearchCache(options: Readonly<Fields> = {}): SearchEntry[] {
        return this.toSearchCacheEntry(options);
      }

      /** The values of all searchable fields as one text, and before it those by which everybody knows the record. */
      baseBuildSearchEntryValue(
        { systemAttribute }: Readonly<{ systemAttribute?: unknown }>,
        identity: readonly unknown[] = [],
      ): RawEntry[] {
        const attributes = this.attributes({
          isSearchable: true,
          ...(systemAttribute !== undefined && { systemAttribute }),
        });
        const main = { value: textOfFields(this, attributes) };
        const name = joined(identity);
        return name === "" ? [main] : [{ value: name, tags: [IDENTITY_TAG] }, main];
      }
    };

export default profile;

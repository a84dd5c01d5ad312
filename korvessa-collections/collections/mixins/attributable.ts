/*
 * After an update, re-reads the changed records and brings each one's `externalProfileUrl` in line
 * with the links it holds. The community's enabled link attribute names the field to look in, and
 * the first link there is copied. `attributes` looks up only the attributes kept for this
 * collection's name.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { AfterUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { ATTRIBUTE_TYPE_LINKS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Records with fields of their community's own. One of them may hold the link to the record's page elsewhere. */
const attributable =
  () =>
  <Base extends Hooked>(base: Base) =>
    class Attributable extends base {
      attributes(selector: Selector = {}): Attribute[] {
        const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
        return attributes.findFetch({ ...selector, collectionName: this._name });
      }

      /**
       * Reads from the table after the write, so the new links count. Without `changedIds` the
       * `$in` list is empty and nothing is followed.
       */
      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        super.afterUpdate(selector, modifier, options, result, context);
        for (const document of this.table.find({ selector: { _id: { $in: context.changedIds ?? [] } } }))
          this.#followLink(document);
      }

      #followLink({ communityId, externalProfileUrl: present, ...document }: Document): void {
        const [attribute] = this.attributes({
          communityId,
          type: ATTRIBUTE_TYPE_LINKS,
          isEnabledAsExternalLink: true,
        });
        // The attribute's `name` is the key of a field on the record. A value that is no array
        // counts as no link.
        const links = attribute?.name && document[attribute.name];
        const externalProfileUrl: unknown = Array.isArray(links) ? links[0] : undefined;
        // Null and missing count as equal here, so a record without a link is not written again.
        if ((externalProfileUrl ?? undefined) === (present ?? undefined)) return;
        const change = externalProfileUrl
          ? { $set: { externalProfileUrl } }
          : { $unset: { externalProfileUrl: "" } };
        // Asks for no hooks, since this write comes from within `afterUpdate`.
        this.update(document._id, change, { noHooks: true, communityId });
      }
    };

export default attributable;

import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";

/** Documents that belong to no community. */
const NO_NAMESPACE = "noNamespace";

/**
 * Pushes the changes of a collection to all clients of its community, whether they have subscribed or not: for
 * what every screen reads.
 */
const emitEvent = <Base extends CollectionClass>(base: Base) =>
  class EmitEvent extends base {
    readonly shouldEmitEvents = true;

    getNamespace(document?: Readonly<Fields>): string {
      const communityId = document?.["communityId"];
      return typeof communityId === "string" ? communityId : NO_NAMESPACE;
    }

    /** What of a document may travel with an event, which any visitor can hear. Nothing: then no event may. */
    eventFieldsOf(_document: Document): FieldChoice | undefined {
      return this.readableFields("everyone");
    }
  };

export default emitEvent;

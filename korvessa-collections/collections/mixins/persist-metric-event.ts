/*
 * Turns inserts, updates and removals into system events through one shared `report`. Each of the
 * three hooks hands it the document with the event type and callback for its kind, and then passes
 * the write on to the base class. A kind without an event type reports nothing. Inserts and
 * updates are reported after the write, removals before it, while the documents can still be read.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type {
  AfterInsert,
  AfterUpdate,
  BeforeRemove,
  Hooked,
} from "korvessa-collections/collections/mixins/hooks";
import type { SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ValueOf } from "korvessa-utilities/constants/table";

type EventType = ValueOf<typeof SystemEventType>;
type EventCallback = (id: string, document: Fields, eventFields: readonly string[]) => void;

export type MetricEvents = Readonly<{
  /** The event's field for the document's id. */
  idField?: string;
  /** The fields of the document that its events keep. */
  fields: readonly string[];
  /**
   * Looked at only when an event is to be written; by default every document passes.
   */
  matcher?: (document: Fields) => boolean;
  /**
   * Its fields are merged last and so override those of the document.
   */
  getAdditionalData?: (
    type: EventType | undefined,
    document: Fields,
    eventFields: readonly string[],
  ) => Fields;
  createEventType?: EventType;
  changeEventType?: EventType;
  deleteEventType?: EventType;
  /** Called in place of writing the event, whatever `matcher` says. */
  createCallback?: EventCallback;
  /**
   * Has an effect only together with `changeEventType`, as the type is checked first.
   */
  changeCallback?: EventCallback;
  deleteCallback?: EventCallback;
}>;

/** Writes system events, from which statistics are computed, when documents come, change and go. */
export const persistMetricEvent = ({
  idField,
  fields,
  matcher = () => true,
  getAdditionalData = () => ({}),
  ...kinds
}: MetricEvents) => {
  // The id's field has to be listed as well, since this list goes along with the data as the
  // fields to keep.
  const eventFields = idField === undefined ? fields : [...fields, idField];

  function report(
    document: Document,
    type: EventType | undefined,
    callback: EventCallback | undefined,
  ): void {
    if (type === undefined) return;
    if (callback) {
      callback(document._id, document, eventFields);
      return;
    }
    if (!matcher(document)) return;
    // Later parts win: if the document has a field of its own named like `idField`, that value
    // replaces the id.
    const data = {
      ...(idField !== undefined && { [idField]: document._id }),
      ...document,
      ...getAdditionalData(type, document, eventFields),
    };
    getCollection(COLLECTIONS_NAMES.SYSTEM_EVENTS).persist(type, data, eventFields);
  }

  return <Base extends Hooked>(base: Base) =>
    class PersistMetricEvent extends base {
      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        // The id comes as a separate argument, while `report` and the callbacks expect it on the
        // document.
        report({ ...document, _id: id }, kinds.createEventType, kinds.createCallback);
        super.afterInsert(id, document, options, context);
      }

      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        // The type is checked here too, to spare the query when changes are not reported. The
        // documents are read after the write, so events carry the new values.
        if (kinds.changeEventType !== undefined)
          for (const document of this.table.find({ selector: { _id: { $in: context.changedIds ?? [] } } }))
            report(document, kinds.changeEventType, kinds.changeCallback);
        super.afterUpdate(selector, modifier, options, result, context);
      }

      override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
        // Has to happen before the removal, after which the selector would find nothing to report.
        if (kinds.deleteEventType !== undefined)
          for (const document of this.table.find({ selector }))
            report(document, kinds.deleteEventType, kinds.deleteCallback);
        return super.beforeRemove(selector, options, context);
      }
    };
};

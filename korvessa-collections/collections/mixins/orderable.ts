/*
 * Keeps each list of documents that share the `scopeTo` values numbered from 0. The before hooks
 * note in the write's context where documents stood, and the after hooks use that to renumber the
 * lists concerned. A new document that simply goes to the end skips the renumbering. The
 * renumbering itself writes with `noHooks`, so that it does not set off another round.
 */
import { isDocument } from "korvessa-platform/documents/is-document";
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type {
  AfterInsert,
  AfterRemove,
  AfterUpdate,
  BeforeInsert,
  BeforeRemove,
  BeforeUpdate,
  Hooked,
  WriteContext,
} from "korvessa-collections/collections/mixins/hooks";
import { contentKey } from "korvessa-utilities/common/cache";
import { clamp, pick, uniqBy } from "korvessa-vendor/lodash";

type Options = Readonly<{
  /** Documents with the same values of these fields are put in order among themselves. */
  scopeTo: readonly string[];
  /** Whether new documents go to the end; else they come first. */
  asc?: boolean;
}>;

/**
 * Documents without a numeric position sort behind all that have one.
 */
const placeOf = ({ position }: Fields): number => (typeof position === "number" ? position : Infinity);

/** Where the documents of a write stood before it. */
const BEFORE = "orderedBefore";

/** Whether a new document makes no others move. */
const IS_PLACED = "isPlaced";

/** Counts the `position` of documents from 0 without gaps. Writes with the option `skipMove` leave it alone. */
const orderable =
  ({ scopeTo, asc = true }: Options) =>
  <Base extends Hooked>(base: Base) =>
    class Orderable extends base {
      override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
        // Only an insert without a position into an ascending list can be appended without moving
        // others. A given position, or `asc: false`, leaves the work to `afterInsert`.
        const isLast = asc && given["position"] == null && !options["skipMove"];
        const document = isLast ? { ...given, position: this.#lastPlace(given) + 1 } : given;
        context[IS_PLACED] = isLast || options["skipMove"];
        return super.beforeInsert(document, options, context);
      }

      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        if (!context[IS_PLACED]) this.#arrange(document, [{ ...document, _id: id }]);
        super.afterInsert(id, document, options, context);
      }

      override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
        // Setting a scope field counts as a move too, since it takes the document to another list.
        const isMove = ["position", ...scopeTo].some((field) => modifier.$set && field in modifier.$set);
        // Read before the write, because afterwards the old scope values are gone and the selector
        // may no longer match.
        if (isMove && !options["skipMove"])
          context[BEFORE] = this.table.find({ selector, limit: options.multi ? 0 : 1 });
        return super.beforeUpdate(selector, modifier, options, context);
      }

      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        // Without a noted move this is empty, and then no list is arranged.
        const before = documentsIn(context);
        const moved = this.table.find({ selector: { _id: { $in: before.map(({ _id }) => _id) } } });
        // The old states close the gap in the list that was left, the new ones make room in the
        // list that was entered.
        this.#arrangeAll([...before, ...moved], moved);
        super.afterUpdate(selector, modifier, options, result, context);
      }

      override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
        if (!options["skipMove"]) context[BEFORE] = this.table.find({ selector });
        return super.beforeRemove(selector, options, context);
      }

      override afterRemove(...[selector, options, result, context]: AfterRemove): void {
        // The removed documents are no longer found among their siblings, so the rest just close
        // up.
        this.#arrangeAll(documentsIn(context), []);
        super.afterRemove(selector, options, result, context);
      }

      /** Puts a document right after another one of the same list, or at the given place. Answers whether it has moved. */
      move(id: string, afterId: string, position?: number): boolean {
        const [document] = this.table.find({ selector: { _id: id } });
        if (!document) return false;
        // Leaving the document itself out makes the index below count places as they are once it
        // has been taken from its old one.
        const others = this.#inOrder(document).filter(({ _id }) => _id !== id);
        // With others a, c, d and `afterId` c the place is 1 + 1 = 2. An unknown `afterId` gives
        // -1 + 1 = 0, which the next line refuses.
        const place = position ?? others.findIndex(({ _id }) => _id === afterId) + 1;
        if (position === undefined && place === 0) return false;
        const { communityId } = document;
        // A plain update with hooks: `beforeUpdate` sees the position being set, and `afterUpdate`
        // shifts the neighbours.
        return this.update(id, { $set: { position: place } }, { communityId }) > 0;
      }

      /**
       * Two documents without a position give Infinity - Infinity, which is NaN; the `|| 0` turns
       * that into a tie.
       */
      #inOrder(scope: Fields): Document[] {
        return this.table
          .find({ selector: this.#siblingsOf(scope) })
          .sort((one, other) => placeOf(one) - placeOf(other) || 0);
      }

      #arrangeAll(documents: readonly Fields[], moved: readonly Document[]): void {
        // A document moved within its list comes in twice, before and after, but its scope is the
        // same, so the list is arranged once.
        const scopes = uniqBy(documents, (document) => contentKey(pick(document, scopeTo)));
        for (const scope of scopes) this.#arrange(scope, moved);
      }

      #siblingsOf(scope: Fields): Selector {
        return Object.fromEntries(scopeTo.map((field) => [field, scope[field] ?? null]));
      }

      /**
       * Answers -1 for an empty list, so that the first document gets place 0.
       */
      #lastPlace(scope: Fields): number {
        const query = { selector: this.#siblingsOf(scope), sort: { position: -1 }, limit: 1 } as const;
        const [last] = this.table.find({ ...query, fields: { position: 1 } });
        return typeof last?.["position"] === "number" ? last["position"] : -1;
      }

      /** Puts the moved documents where they say, the others around them in their present order. */
      #arrange(scope: Fields, moved: readonly Fields[]): void {
        // Example: a, b, c stand at 0, 1, 2 and x arrives with position 1. Without x the order is
        // a, b, c; putting x in at 1 gives a, x, b, c, and only b and c are written, as 2 and 3.
        const siblings = this.#inOrder(scope);
        const isMoved = ({ _id }: Document): boolean => moved.some((document) => document["_id"] === _id);
        const order = siblings.filter((document) => !isMoved(document));
        // Moved documents go in by rising position, so a later one does not push an earlier one
        // from its place.
        for (const document of siblings.filter(isMoved)) {
          const { position = asc ? order.length : 0 } = document;
          // A position beyond the list is drawn back to its end: 99 among three others becomes 3.
          order.splice(clamp(Number(position), 0, order.length), 0, document);
        }
        for (const [position, document] of order.entries())
          if (document["position"] !== position)
            this.update(document._id, { $set: { position } }, { noHooks: true });
      }
    };

/**
 * The context holds values of unknown type, and nothing at all for writes that are no moves; both
 * cases end in a list that is safe to loop over.
 */
const documentsIn = ({ [BEFORE]: documents }: WriteContext): Document[] =>
  Array.isArray(documents) ? documents.filter(isDocument) : [];

export default orderable;

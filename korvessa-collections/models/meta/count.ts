import type { Fields } from "korvessa-platform/ejson";
import { countIdOf } from "korvessa-schema/models/meta/count-id";

type Counts = Readonly<{ beforeCount?: number; filterCount?: number; totalCount?: number }>;

/** How long a list is: with its filters, in all, and before the range for which it was asked. */
export default class Count {
  readonly _id: string;
  readonly beforeCount: number | undefined;
  readonly filterCount: number | undefined;
  readonly totalCount: number | undefined;

  /** The list is named by its collection and terms, or by the id that stands for both. */
  constructor({
    collectionName,
    terms,
    _id = Count.generateId({ ...terms, collectionName }),
    ...counts
  }: Counts & Readonly<{ collectionName?: string | null; terms?: Readonly<Fields>; _id?: string }>) {
    this._id = _id;
    Object.assign(this, counts);
  }

  /** The id under which the server and the browser count the same list. */
  static generateId(terms: Readonly<Fields>): string {
    return countIdOf(terms);
  }
}

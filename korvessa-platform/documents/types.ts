/** What may stand in a stored document; dates and byte arrays survive storing and sending. */
export type Value =
  | null
  | boolean
  | number
  | string
  | Date
  | Uint8Array
  | readonly Value[]
  | { readonly [field: string]: Value | undefined };

/** Any document as the data layer sees it. Layers above give their own types for the documents they read. */
export type Document = { _id: string; [field: string]: unknown };

/** Which documents are meant: fields by dotted path, or operators. A text alone stands for `{_id: text}`. */
export type Selector = Readonly<Record<string, unknown>>;

export type SortDirection = 1 | -1;

/** Fields in the order in which they count, as an object or as pairs. */
export type SortFields =
  | Readonly<Record<string, SortDirection>>
  | readonly (readonly [string, SortDirection])[];

/** Which fields a reader gets: all named ones with 1, or all but the named ones with 0. */
export type FieldChoice = Readonly<Record<string, 0 | 1 | boolean>>;

/** Changes to a document, as operators over dotted paths. */
export type Modifier = Readonly<{
  $set?: Readonly<Record<string, unknown>>;
  $unset?: Readonly<Record<string, unknown>>;
  $setOnInsert?: Readonly<Record<string, unknown>>;
  $inc?: Readonly<Record<string, number>>;
  $min?: Readonly<Record<string, unknown>>;
  $max?: Readonly<Record<string, unknown>>;
  $push?: Readonly<Record<string, unknown>>;
  $addToSet?: Readonly<Record<string, unknown>>;
  $pull?: Readonly<Record<string, unknown>>;
  $pullAll?: Readonly<Record<string, readonly unknown[]>>;
  $pop?: Readonly<Record<string, 1 | -1>>;
  $rename?: Readonly<Record<string, string>>;
}>;

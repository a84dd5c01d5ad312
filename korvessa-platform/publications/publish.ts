import type { Cursor } from "korvessa-platform/collection/cursor";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import type { Channel } from "korvessa-platform/publications/channel";
import type { Subscription } from "korvessa-platform/publications/subscription";

/** A cursor whose documents arrive under another collection's name, or with other fields than it reads. */
export type PublishedCursor = Readonly<{
  cursor: Cursor<unknown>;
  collectionName?: string | undefined;
  fields?: FieldChoice | undefined;
}>;

/**
 * Documents that are found by values which others hold. When these change, only what is new is asked for, once for all
 * subscribers with the same question; the publications themselves need not run again.
 */
export type Followed = Readonly<{
  /** Whoever asks the same gets the same: it must name all that the documents depend on, except stored data. */
  question: unknown;
  collectionName: string;
  /** Runs in a computation of its own. */
  values(): readonly string[];
  find(values: readonly string[]): Cursor<unknown>;
  fields?: FieldChoice | undefined;
}>;

/** Documents that are worked out from stored ones, once for all subscribers with the same question. */
export type Derived = Readonly<{
  /** Whoever asks the same gets the same: it must name all that the documents depend on, except stored data. */
  question: unknown;
  collectionName: string;
  /** Runs in a computation of its own. */
  derive(): readonly Document[];
}>;

export type PublishedPart = Cursor<unknown> | PublishedCursor | Followed | Derived | Channel;

/** `undefined` means that the body itself adds documents and says when it is ready; null that there are none. */
export type Published = PublishedPart | readonly PublishedPart[] | null | undefined | void;

/**
 * Says what a subscriber gets. What comes in `params` is unchecked. The body runs again when something that it
 * has read changes, or when another user signs in; only the difference goes out. What it reads after an
 * `await` is not watched.
 */
export type PublicationBody = (this: Subscription, ...params: unknown[]) => Published | Promise<Published>;

const publications = new Map<string, PublicationBody>();
const forEverybody: PublicationBody[] = [];

/** Without a name every connection gets it, unasked. */
export function publish(name: string | null, body: PublicationBody): void {
  if (name === null) {
    forEverybody.push(body);
    return;
  }
  if (publications.has(name)) throw new Error(`There is already a publication named "${name}"`);
  publications.set(name, body);
}

export const publicationNames = (): string[] => [...publications.keys()];
export const findPublication = (name: string): PublicationBody | undefined => publications.get(name);
export const publicationsForEverybody = (): readonly PublicationBody[] => forEverybody;

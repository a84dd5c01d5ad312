import "korvessa-collections/collections";
import type { Collection } from "korvessa-platform/collection/collection";
import {
  type Collections,
  findCollection,
  registeredCollections,
} from "korvessa-platform/collection/registry";

/** The collection of that name, with its operations; nothing when there is none. */
export default function getByName<Name extends keyof Collections>(name: Name): Collections[Name] | undefined {
  return findCollection(name);
}

export const allCollections = (): Collection[] => registeredCollections();

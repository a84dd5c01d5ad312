import type { Active, Announcements, Over } from "korvessa-vendor/dnd-kit";

type Item = Readonly<{ _id: string; name?: string | null | undefined }>;

/** What a screen reader says while somebody puts a list into another order. The library knows nothing but ids. */
export function announceMoves(items: readonly Item[]): Readonly<{ announcements: Announcements }> {
  const nameOf = ({ id }: Active): string => items.find(({ _id }) => _id === id)?.name || "It";
  const placeOf = ({ id }: Over): string =>
    `place ${items.findIndex(({ _id }) => _id === id) + 1} of ${items.length}`;
  return {
    announcements: {
      onDragStart: ({ active }) => `${nameOf(active)} is picked up.`,
      onDragOver: ({ active, over }) =>
        `${nameOf(active)} is ${over ? `at ${placeOf(over)}` : "outside of the list"}.`,
      onDragEnd: ({ active, over }) =>
        `${nameOf(active)} is ${over ? `put down at ${placeOf(over)}` : "back at its place"}.`,
      onDragCancel: ({ active }) => `${nameOf(active)} is back at its place.`,
    },
  };
}

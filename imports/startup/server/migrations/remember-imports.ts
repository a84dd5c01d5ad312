import type { Migration } from "korvessa-platform/store/migrations";

/** It kept digests alone, by which nobody could tell who had come with a file. */
export const digestImports: Migration = {
  number: 9,
  name: "remember what the last imports have brought",
  run: () => undefined,
};

/** It told this by the logs of older imports. Without them all are found by their addresses and ids. */
export const rememberImports: Migration = {
  number: 18,
  name: "remember whom and what the last imports have brought",
  run: () => undefined,
};

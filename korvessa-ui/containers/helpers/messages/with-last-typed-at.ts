import { adds } from "korvessa-ui/util/compose/composer";
import { useState } from "korvessa-vendor/react";

/** Keeps when the reader has written last; lists of messages tell it to the server. */
export const withLastTypedAt = adds("withLastTypedAt", (given: Readonly<{ lastTypedAt?: unknown }>) => {
  const [lastTypedAt, updateLastTypedAt] = useState(given.lastTypedAt);
  return { lastTypedAt, updateLastTypedAt };
});

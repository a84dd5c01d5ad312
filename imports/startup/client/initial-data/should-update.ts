import { allPresent, type Scope } from "korvessa-utilities/common/scoped";
import { SCOPE_KEYS } from "korvessa-utilities/lib/scope/client-scope";

/** A scope that was read somewhere. */
export type Candidate = Scope &
  Readonly<{
    /** It comes from the device's own storage. */
    fromLocal?: boolean;
  }>;

/** Whether a scope takes the place of the current one. A whole one from the device always does. */
export const shouldUpdate = (current: Scope, next: Candidate): boolean =>
  SCOPE_KEYS.some((key) => current[key] !== next[key]) || (next.fromLocal === true && allPresent(next));

import type { Scope } from "korvessa-utilities/common/scoped";
import { SCOPE_KEYS } from "korvessa-utilities/lib/scope/client-scope";

type LocalScope = Readonly<Record<(typeof SCOPE_KEYS)[number], string | null>>;

/** The last visit's scope. A browser that forbids storage has none. */
export const localConfig = {
  get: (): LocalScope => {
    const read = (key: string): string | null => {
      try {
        return localStorage.getItem(key);
      } catch {
        return null;
      }
    };
    return { accountId: read("accountId"), communityId: read("communityId"), siteId: read("siteId") };
  },
  set: (scope: Scope): void => {
    try {
      for (const key of SCOPE_KEYS) localStorage.setItem(key, scope[key] ?? "");
    } catch {
      // The next visit asks the server instead.
    }
  },
};

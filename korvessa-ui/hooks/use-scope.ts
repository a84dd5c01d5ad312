import { ScopeProviderContext } from "korvessa-ui/contexts/scope";
import type { Scope } from "korvessa-utilities/common/scoped";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { useContext } from "korvessa-vendor/react";

/** The account, community and site of the page, as far as they are known. */
export function useScope(): Scope {
  const provided = useContext(ScopeProviderContext);
  const { communityId, accountId, siteId } = provided ?? getCookieScopeOrNull() ?? {};
  return { communityId, accountId, siteId };
}

import type { Scope } from "korvessa-utilities/common/scoped";
import { getCookieScopeOrNull, getScopeForIframeOrEmpty } from "korvessa-utilities/lib/scope/client-scope";
import { createContext } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

export const ScopeProviderContext = createContext<Scope | null>(null);

/** Gives the pages below the scope of the last visit, or that of the page which shows them in a frame. */
export const ScopeProvider = ({ children }: PropsWithChildren) => (
  <ScopeProviderContext value={getCookieScopeOrNull() ?? getScopeForIframeOrEmpty()}>
    {children}
  </ScopeProviderContext>
);

/** To whom a call or a record belongs. */
export type Scope = Readonly<{
  accountId?: string | null | undefined;
  communityId?: string | null | undefined;
  siteId?: string | null | undefined;
}>;

/** Whether nothing of a scope is missing. */
export const allPresent = (scope: Scope | null | undefined): boolean =>
  Boolean(scope?.accountId && scope.communityId && scope.siteId);

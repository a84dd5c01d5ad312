/*
 * Adds the access check to a method's mixins before the base class gets them. Which check it is,
 * and where it stands, depends on the kind of server that runs the method.
 */
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { isApiServer, isSupervisorServer } from "korvessa-api/utils/access/callers";
import {
  type CachedMethodOptions,
  CachedValidatedMethod,
} from "korvessa-utilities/lib/fast-methods/cached-method";
import authorizable, { type Authorizable } from "./authorizable";
import scoped from "./scoped";
import { acceptTrustedServers, fromTrustedServer } from "./trusted";

export type AuthorizedMethodOptions<Argument, Result> = CachedMethodOptions<Argument, Result> &
  Readonly<{
    /** Who may call. */
    authorizable: Authorizable;
  }>;

if (isApiServer) acceptTrustedServers();

/** The last mixin runs first: the rule sees the scope, and everything else is done only when it allows. */
function guard(mixins: readonly MethodMixin[], rule: Authorizable): readonly MethodMixin[] {
  // Here the method's own rule is not consulted; the check for trusted servers takes its place.
  if (isApiServer) return [...mixins, fromTrustedServer];
  const authorization = authorizable(rule);
  if (isSupervisorServer) return [...mixins, authorization];
  const place = mixins.indexOf(scoped);
  // For example, `[work, scoped]` becomes `[work, authorization, scoped]`: run from the end, the
  // scope is set, then the rule decides, then the work follows.
  return place < 0 ? [...mixins, authorization, scoped] : mixins.toSpliced(place, 0, authorization);
}

export class AuthorizedMethod<Argument = unknown, Result = unknown> extends CachedValidatedMethod<
  Argument,
  Result
> {
  constructor({ authorizable: rule, mixins = [], ...options }: AuthorizedMethodOptions<Argument, Result>) {
    super({ ...options, mixins: guard(mixins, rule) });
  }
}

import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isApi, isApp } from "korvessa-utilities/lib/app/is-app";
import {
  type CachedMethodOptions,
  CachedValidatedMethod,
} from "korvessa-utilities/lib/fast-methods/cached-method";
import { isSupervisor } from "korvessa-utilities/lib/supervisor/is-supervisor";
import authorizable, { type Authorizable } from "./authorizable";
import scoped from "./scoped";
import { acceptTrustedServers, fromTrustedServer } from "./trusted";

export type AuthorizedMethodOptions<Argument, Result> = CachedMethodOptions<Argument, Result> &
  Readonly<{
    /** Who may call; without it whoever is signed in. */
    authorizable?: Authorizable | undefined;
  }>;

/** A process of which the settings say nothing guards its methods as the attendee app does. */
const isGuardedBySecret = isApi && !isApp && !isAdmin && !isSupervisor;

if (isGuardedBySecret) acceptTrustedServers();

/** The last mixin runs first: the rule sees the scope, and everything else is done only when it allows. */
function guard(mixins: readonly MethodMixin[], rule: Authorizable | undefined): readonly MethodMixin[] {
  if (isGuardedBySecret) return [...mixins, fromTrustedServer];
  const authorization = authorizable(rule);
  if (isSupervisor && !isApp && !isAdmin) return [...mixins, authorization];
  const place = mixins.indexOf(scoped);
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

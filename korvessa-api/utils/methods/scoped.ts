/*
 * Writes account, community, site and person onto the call before the wrapped `run`, so steps that
 * read them must run inside it. A simulation lays what the argument names over the connection's
 * scope; otherwise `enterScope` determines it.
 */
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { Viewer } from "korvessa-api/utils/access/viewer";
import scopeOfConnection from "korvessa-api/utils/publications/scope/helpers/connection/connection";
import { enterScope, scopeIn } from "korvessa-api/utils/publications/scope/scope";
import "korvessa-api/utils/methods/step";

/** Sets where a call belongs and which person makes it, for all steps that follow. */
const scoped: MethodMixin = ({ run, ...options }) => ({
  ...options,
  run(argument, ...more) {
    const scope = this.isSimulation
      ? { ...scopeOfConnection(this.connection), ...omitAbsent(scopeIn(argument)) }
      : enterScope(this, argument);
    this.accountId = scope.accountId ?? undefined;
    this.communityId = scope.communityId ?? undefined;
    this.siteId = scope.siteId ?? undefined;
    this.personId = new Viewer(scope, this.userId).personId;
    return run?.call(this, argument, ...more);
  },
});

const omitAbsent = <Value extends object>(value: Value): Partial<Value> => {
  const copy: Partial<Value> = { ...value };
  // Spread as it is, an undefined member would wipe out the connection's value. Null is kept and
  // does replace it.
  for (const name in copy) if (copy[name] === undefined) delete copy[name];
  return copy;
};

export default scoped;

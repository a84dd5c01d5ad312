import type { Fields } from "korvessa-platform/ejson";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import type { Action, PermissionGroup, TargetRole } from "korvessa-utilities/constants/permissions";
import { permissions, type Source } from "./permissions";
import { step } from "./step";

type Read<Value> = (this: MethodInvocation, argument: Readonly<Fields>) => Value;

export type PermissableOptions = Readonly<{
  target?: TargetRole;
  can: Action;
  group?: PermissionGroup;
  /** What the rule may look at, such as the meeting. */
  getContext?: Read<object | undefined> | null;
  /** Who acts, when it is not the calling user. */
  getSource?: Read<Source> | null;
}>;

/**
 * Refuses what the community's rules do not let the caller do. A browser that runs the method ahead may know too little
 * of them: it shows nothing then, and the server decides.
 */
export const permissable = ({ target, can, group, getContext, getSource }: PermissableOptions): MethodMixin =>
  step((call, argument, next) => {
    if (!target) return next?.(argument) ?? null;
    const check = {
      communityId: call.communityId,
      source: getSource ? getSource.call(call, argument) : (call.userId ?? undefined),
      action: can,
      target,
      options: { group, context: getContext ? getContext.call(call, argument) : {} },
    };
    if (call.isSimulation && !permissions().can(check)) return undefined;
    permissions().canOrThrow(check);
    return next?.(argument) ?? null;
  });

export default permissable;

import type { UnknownAction } from "korvessa-vendor/redux";
import { MethodError } from "korvessa-platform/errors";
import { show } from "korvessa-ui/actions/flashes";
import { _console } from "korvessa-utilities/common/console";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";

/**
 * The application's groups of actions. Whoever registers a group names it here, so that views know how its actions
 * are called: `declare module "korvessa-ui/actions/app-actions" { interface AppActionGroups { files: … } }`.
 */
export interface AppActionGroups {}

type GroupName = keyof AppActionGroups;
type Loaded<Group> = Group | Promise<Group>;
type Creator = (...given: unknown[]) => unknown;
type Dispatch = (action: unknown) => unknown;

export const NULL_ACTION = "NULL_ACTION";

/** The code of the error, and the id of the flash that tells of it. */
const NOT_LOADED = "action-not-loaded";
const NEEDS_CONNECTION = "This needs a connection. Please try again when you are online.";

/**
 * The application's own actions, for views that are made before it: the application registers groups, views ask for
 * an action by the name of its group and its own.
 */
class AppActions {
  readonly #groups = new Map<string, () => unknown>();

  /** The function is called whenever an action of the group is asked for. It may load the group's code. */
  registerActions<Name extends GroupName>(
    namespace: Name,
    makeGroup: () => Loaded<AppActionGroups[Name]>,
  ): void {
    this.#groups.set(namespace, makeGroup);
  }

  /** An action that nobody has registered does nothing. */
  getAction<Name extends GroupName, Action extends keyof AppActionGroups[Name]>(
    namespace: Name,
    name: Action,
  ): AppActionGroups[Name][Action];
  getAction(namespace: string, name: string): Creator;
  getAction(namespace: string, name: string): Creator {
    const group = this.#groups.get(namespace)?.();
    const unknown = (): UnknownAction => {
      if (isDevelopment()) _console.warn(`Action was not registered for ${namespace}.${name}`);
      return { type: NULL_ACTION, payload: null };
    };
    if (group instanceof Promise)
      return (...given) =>
        async (dispatch: Dispatch) =>
          dispatch((creatorIn(await orTell(group, dispatch), name) ?? unknown)(...given));
    return creatorIn(group, name) ?? unknown;
  }
}

/** Whoever clicks before the code is on the device, and has no connection, is not to wait for nothing. */
async function orTell(group: Promise<unknown>, dispatch: Dispatch): Promise<unknown> {
  try {
    return await group;
  } catch (error) {
    dispatch(show(NEEDS_CONNECTION, FLASH_ALERT, NOT_LOADED));
    // A form says the same beside what was typed.
    throw new MethodError(NOT_LOADED, NEEDS_CONNECTION, error);
  }
}

function creatorIn(group: unknown, name: string): Creator | undefined {
  const creator: unknown =
    typeof group === "object" && group !== null && name in group ? Reflect.get(group, name) : undefined;
  return typeof creator === "function" ? (...given) => Reflect.apply(creator, undefined, given) : undefined;
}

const appActions = new AppActions();

export default appActions;

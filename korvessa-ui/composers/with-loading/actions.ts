/**
 * Builds the two actions by which a named loader reports its state or is dropped; their literal
 * `type` tells the reducer which payload it has.
 */
export const LOADING_SET = "LOADING_SET";
export const LOADING_REMOVE = "LOADING_REMOVE";

type Loader = Readonly<{ loading: boolean; affectsGlobal: boolean; name: string }>;

export const set = ({ loading, affectsGlobal, name }: Loader) =>
  ({ type: LOADING_SET, payload: { loading, affectsGlobal, name } }) as const;

export const remove = ({ name }: Pick<Loader, "name">) =>
  ({ type: LOADING_REMOVE, payload: { name } }) as const;

export type LoadingAction = ReturnType<typeof set> | ReturnType<typeof remove>;

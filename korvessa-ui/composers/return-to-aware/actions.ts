export const RETURN_TO = "RETURN_TO";
export const CLEAR_RETURN_TO = "CLEAR_RETURN_TO";

/** Keeps the path to which a detour leads back. */
export const returnTo = (path: string) => ({ type: RETURN_TO, payload: { returnTo: path } }) as const;

export const clearReturnTo = () => ({ type: CLEAR_RETURN_TO, payload: {} }) as const;

export type ReturnToAction = ReturnType<typeof returnTo | typeof clearReturnTo>;

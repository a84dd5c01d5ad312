/** Whether the page is used by fingers. */
export const isTouched = (): boolean => globalThis.matchMedia?.("(pointer: coarse)").matches ?? false;

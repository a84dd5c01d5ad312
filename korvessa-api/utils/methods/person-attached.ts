import { isFields } from "korvessa-platform/ejson";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { step } from "./step";

/** Writes the caller's person into the `doc` of the argument, else into its `selector`, whatever the client sent. */
export const personAttached = (field = "personId"): MethodMixin =>
  step(({ personId }, argument, next) => {
    const place = ["doc", "selector"].find((name) => argument[name]);
    const given = place === undefined ? undefined : argument[place];
    if (place === undefined || !isFields(given)) return next?.(argument) ?? null;
    return next?.({ ...argument, [place]: { ...given, [field]: personId } }) ?? null;
  });

import { createHash } from "node:crypto";

const LENGTH = 12;

/** Stands for a value, to tell whether it is the same the next time. */
export const digest = (value: unknown): string =>
  createHash("sha256")
    .update(JSON.stringify(value) ?? "")
    .digest("base64url")
    .slice(0, LENGTH);

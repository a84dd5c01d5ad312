/*
 * Splits sandbox records from the others by the three states of one flag: true, false and not
 * given.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findBySandboxSchema = schema({ sandbox: Flag });

export const findBySandboxConverter = ({ sandbox }: DocumentOf<typeof findBySandboxSchema>) => {
  if (sandbox) return { isSandbox: true };
  // False also keeps records that lack `isSandbox`; a missing flag sets no condition.
  return sandbox === false ? always({ $or: [{ isSandbox: { $exists: false } }, { isSandbox: false }] }) : {};
};

export const findBySandboxBuilder = paramBuilder(findBySandboxSchema, findBySandboxConverter);

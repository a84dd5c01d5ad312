/*
 * Builds the file actions by pairing a server method with a function that turns the caller's
 * argument into that method's terms. `crudAction` does the sending for all four.
 */
import createFile from "korvessa-api/api/files/methods/create";
import destroyFiles from "korvessa-api/api/files/methods/destroy";
import moveFile from "korvessa-api/api/files/methods/move";
import updateFile from "korvessa-api/api/files/methods/update";
import type * as fileActions from "imports/ui/actions/files";
import crudAction from "imports/ui/actions/util/crud-action";
import type { File } from "korvessa-schema/models/file";

type NewFile = Readonly<{ file: Omit<File, "communityId"> }>;
type ChangedFile = Readonly<{ id: string; file: Record<string, unknown> }>;

export const create = crudAction(createFile, ({ file }: NewFile) => ({ doc: file }));

/**
 * The id becomes a selector: `{ id: "a", file: { name: "b" } }` is sent as `{ selector: { _id: "a"
 * }, changes: { name: "b" } }`.
 */
export const update = crudAction(updateFile, ({ id, file }: ChangedFile) => ({
  selector: { _id: id },
  changes: file,
}));

export const move = crudAction(moveFile, ({ id, afterId }: Readonly<{ id: string; afterId: string }>) => ({
  id,
  afterId,
}));

export const destroy = crudAction(destroyFiles, ({ ids }: Readonly<{ ids: string[] }>) => ({ ids }));

/**
 * The group's type is that of this module's exports, so a new export joins it by itself.
 */
declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    files: typeof fileActions;
  }
}

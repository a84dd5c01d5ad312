import { environmentVariable } from "korvessa-platform/environment";

/** Tests of other things than permissions may do without them; nothing else can. */
export const areChecksOff = (): boolean =>
  Boolean(environmentVariable("isTest") && environmentVariable("skipPermissions"));

import { table, type ValueOf } from "../table";

export const BUILD_TYPE = table({ PRODUCTION: "Production", BETA: "Beta", MANUAL: "Manual" });

export type BuildType = ValueOf<typeof BUILD_TYPE>;

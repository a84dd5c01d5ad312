/*
 * Fixes the three texts that tell kinds of native app builds apart.
 */
import { table } from "../table";

export const BUILD_TYPE = table({ PRODUCTION: "Production", BETA: "Beta", MANUAL: "Manual" });

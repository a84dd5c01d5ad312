/*
 * Turns a public setting into a fixed boolean when first loaded.
 */
import { settings } from "korvessa-platform/settings";

export const isSupervisor = Boolean(settings.public["isSupervisor"]);

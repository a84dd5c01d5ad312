import { setting, settings } from "korvessa-platform/settings";

/**
 * The address of an outside service or of a deployment's own assets: the public setting
 * `addresses.NAME`, else the address that holds without any configuration.
 */
export function serviceAddress(name: string, fallback: string): string {
  const configured = setting(`addresses.${name}`, settings.public);
  return typeof configured === "string" && configured !== "" ? configured : fallback;
}

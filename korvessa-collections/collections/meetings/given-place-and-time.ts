import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** Forms give a date and a time of day without saying where: they mean the community's clocks. */
export function withTimeZone<Given extends Fields>(given: Given, communityId: unknown): Given {
  if (!given["_startsAt"] || given["_timeZone"] || typeof communityId !== "string") return given;
  const _timeZone = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.timeZone;
  return _timeZone ? { ...given, _timeZone } : given;
}

/**
 * The id of the location that a form names, if it names one; null when the meeting shall have none. A name that
 * nobody has used stands for a new location, which lists leave out.
 */
export function givenLocationId(
  { _locationIdOrName: given }: Fields,
  communityId: unknown,
): string | null | undefined {
  if (given === undefined || typeof communityId !== "string") return undefined;
  if (typeof given !== "string" || given.trim() === "") return null;
  const locations = getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS);
  const location = locations.findByIdOrName({ locationIdOrName: given, communityId });
  if (location) return location._id;
  if (!isServer) return undefined;
  if (RegEx.Id.test(given))
    throw new MethodError(NOT_FOUND_ERROR, "This location does not exist any more.", { locationId: given });
  return locations.insert({ name: given.trim(), communityId, isManaged: false });
}

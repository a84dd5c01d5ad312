/*
 * Builds the stored collection of devices with hooks and timestamps mixed in, and adds a lookup by
 * player ids that stays within one community.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import deviceSchema from "korvessa-schema/models/people/device";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The phones that get push notifications. */
class DevicesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PEOPLE_DEVICES,
    schema: deviceSchema,
  }),
  hooks,
  timestampable,
) {
  findByPlayerIds({
    communityId,
    playerIds = [],
  }: Readonly<{ communityId: string; playerIds?: readonly string[] | undefined }>): this["record"][] {
    // The same player id may occur in several communities, so both fields must match. An omitted
    // list becomes an empty one and finds no device.
    return this.find({ communityId, playerId: { $in: playerIds } }).fetch();
  }
}

/**
 * Adds to the types only; nothing here runs.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "people-devices": DevicesCollection;
  }
}

export default builder(DevicesCollection, COLLECTIONS_NAMES.PEOPLE_DEVICES);

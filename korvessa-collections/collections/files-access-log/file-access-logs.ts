/*
 * Stores who opened which file, and adds up how long they played it. An insert passes through
 * beforeInsert, which on the server adds what describeUse finds; later updates pass through
 * beforeUpdate, which turns a reported number of seconds into an increment. Both take the seconds
 * from the passing field _plusPlayedSeconds, while playedSeconds holds the total.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { describeUse } from "korvessa-collections/collections/files-access-log/describe-use";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type BeforeInsert, type BeforeUpdate } from "korvessa-collections/collections/mixins/hooks";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import FileAccessLog from "korvessa-collections/models/file-access-log";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit } from "korvessa-vendor/lodash";

/** Who has opened which file, and watched how much of it. */
class FileAccessLogsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.FILE_ACCESS_LOGS,
    schema: FileAccessLogSchema,
    record: FileAccessLog,
    associations: {
      person: COLLECTIONS_NAMES.PEOPLE,
      file: COLLECTIONS_NAMES.FILES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
) {
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    // The reported seconds are split off first, so that the document returned no longer has
    // _plusPlayedSeconds. A value that is no duration is dropped, and playedSeconds is then not
    // set from it.
    const { _plusPlayedSeconds: playedSeconds, ...document } = super.beforeInsert(given, options, context);
    return {
      ...document,
      ...(isServer && describeUse(document)),
      ...(isDuration(playedSeconds) && { playedSeconds }),
    };
  }

  /** A player says how long it has played since it last said so. */
  override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
    // The mixins' hooks run first, and it is their modifier that is changed below, not the given
    // one.
    const modifier = super.beforeUpdate(selector, given, options, context);
    const { $set, $inc } = modifier;
    const seconds = $set?.["_plusPlayedSeconds"];
    if (!$set || !isDuration(seconds)) return modifier;
    // Adding instead of setting lets reports pile up: 20 and then 12 seconds make 32. Other
    // increments in $inc are kept.
    return {
      ...modifier,
      $set: omit($set, "_plusPlayedSeconds"),
      $inc: { ...$inc, playedSeconds: seconds },
    };
  }
}

/**
 * Zero, negative numbers, NaN and strings fail.
 */
const isDuration = (seconds: unknown): seconds is number => typeof seconds === "number" && seconds > 0;

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "file-access-logs": FileAccessLogsCollection;
  }
}

export const FileAccessLogs = builder(FileAccessLogsCollection, COLLECTIONS_NAMES.FILE_ACCESS_LOGS);

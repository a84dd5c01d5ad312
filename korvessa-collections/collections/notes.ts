/*
 * Defines the collection of members' notes, which turns stored documents into Note records. The
 * class adds no methods of its own: the mixins supply them, and queryable2 is given the note
 * queries. The body holds no check on readers; that question goes to the permissions collection,
 * with the note as the target.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import { Note } from "korvessa-collections/models/note";
import * as notesQueries from "korvessa-collections/query-builders/notes";
import { noteSchema } from "korvessa-schema/models/note";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What members have noted for themselves. */
class NotesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.NOTES,
    schema: noteSchema,
    record: Note,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  persistable,
  redisNamespaceble,
  queryable2(notesQueries),
) {}

/**
 * Gives the "notes" key this type, so callers see the query methods and Note records without a
 * cast.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    notes: NotesCollection;
  }
}

export default builder(NotesCollection, COLLECTIONS_NAMES.NOTES);

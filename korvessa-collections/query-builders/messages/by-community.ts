/*
 * Lists the public messages of a community. Private ones stay out even when the params ask for
 * `isPrivate: true`, and so does a root without messages, such as `chat` with its `messagesCount`
 * of 0. Replies appear only through `parentId`, and pinned messages come first.
 */
import { excludeEmptyRootsBuilder } from "korvessa-collections/param-builders/messages/exclude-empty-roots-builder";
import findByParentId from "korvessa-collections/param-builders/messages/find-by-parent-id-builder";
import optionsForFind from "korvessa-collections/param-builders/messages/options-for-find";
import excludeIsPrivate from "korvessa-collections/param-builders/exclude-is-private-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

export default createQueryBuilder(
  combineParamBuilders(
    excludeIsPrivate,
    excludeEmptyRootsBuilder,
    findByCommunityIdBuilder,
    findByParentId,
    searchByFieldBuilder,
  ),
  optionsForFind,
);

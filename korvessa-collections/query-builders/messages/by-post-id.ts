/*
 * Reads a thread of a forum. For `hello`, a `messageId` gives the message and its direct replies,
 * `shouldFetchAllLevels` adds the deeper ones, and a `postId` gives every level without the
 * message itself. With neither, the forum's top messages come back.
 */
import findByForumId from "korvessa-collections/param-builders/messages/find-by-forum-id-builder";
import { findByPostIdBuilder } from "korvessa-collections/param-builders/messages/find-by-post-id-builder";
import optionsForFind from "korvessa-collections/param-builders/messages/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByForumId, findByPostIdBuilder, searchByFieldBuilder),
  optionsForFind,
);

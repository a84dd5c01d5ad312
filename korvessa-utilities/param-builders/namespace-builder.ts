/*
 * Adds the channel of a forum to a query, so that its changes can be told to those who listen
 * there.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The channel on which changes of a forum's messages are told. */
export const FORUM_NAMESPACE = (forumId: string): string => `forum::${forumId}`;

export const namespaceSchema = schema({ forumId: OptionalId });

/**
 * Forum "7" gives the namespace "forum::7"; without a forum no namespace is set.
 */
export const namespaceConverter = ({ forumId }: DocumentOf<typeof namespaceSchema>) =>
  forumId ? { namespace: FORUM_NAMESPACE(forumId) } : {};

export const namespaceBuilder = paramBuilder(namespaceSchema, namespaceConverter);

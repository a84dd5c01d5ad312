/*
 * Sets `forumMode` to linked when a write gives a `forumId` but leaves the mode undefined, in new
 * widgets and in the `$set` of updates alike. A given mode stays, and the caller's objects are not
 * changed.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { WIDGET_MODES } from "korvessa-utilities/constants/messages";

/** Who chooses a forum for a board wants to see it there. */
const linked = <Given extends Readonly<Fields>>(fields: Given): Given =>
  fields["forumId"] && fields["forumMode"] === undefined
    ? { ...fields, forumMode: WIDGET_MODES.LINKED }
    : fields;

export const linkToForum = (widget: NewDocument): NewDocument => linked(widget);

export const updateMessageWidgetsWithForum = (modifier: Modifier): Modifier =>
  modifier.$set ? { ...modifier, $set: linked(modifier.$set) } : modifier;

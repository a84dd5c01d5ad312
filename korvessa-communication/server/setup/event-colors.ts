import type Community from "korvessa-collections/models/communities/community";
import { Provided } from "korvessa-utilities/common/provided";

export type EventColors = Readonly<Record<string, string | null | undefined>>;

/** The colours of a community's pages. What its theme says of them is known to a later layer. */
export const eventColors = new Provided<(community: Community) => EventColors>("the colours of an event");

eventColors.provide((community) => community.getGlobalStyleSetting().theme?.colors ?? {});

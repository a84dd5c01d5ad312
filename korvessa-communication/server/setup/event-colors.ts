import { Provided } from "korvessa-utilities/common/provided";
import { findStyledCommunity } from "korvessa-utilities/common/styles";

export type EventColors = Readonly<Record<string, string | null | undefined>>;

/** The colours of a community's pages. What its theme says of them is known to a later layer. */
export const eventColors = new Provided<(communityId: string) => EventColors>("the colours of an event");

eventColors.provide(
  (communityId) => findStyledCommunity(communityId)?.getGlobalStyleSetting().theme?.colors ?? {},
);

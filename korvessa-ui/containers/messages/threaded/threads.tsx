import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { messagesByForumId } from "korvessa-ui/containers/helpers/messages/by-forum-id-v2";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { compose } from "korvessa-ui/util/compose/composer";
import type { ComponentType } from "korvessa-vendor/react";

type Place = Readonly<{ forumId?: string | undefined }>;

function whereForumIsKnown(): Composer<object, Place>;
function whereForumIsKnown() {
  return (View: ComponentType<Place>): ComponentType<Place> =>
    (props: Place) =>
      props.forumId ? <View {...props} /> : null;
}

/** Brings one level of a board: the posts by pages, or what replies to one of them. */
export const threadsData = compose(
  currentPersonAware(),
  communityAware(),
  whereForumIsKnown(),
  messagesByForumId({
    shouldUnsubscribeOnChangeFilter: ({ level = 0, isRepliesLevel = level > 0 }) => !isRepliesLevel,
  }),
);

export default threadsData;

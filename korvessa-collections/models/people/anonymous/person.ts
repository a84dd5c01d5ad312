import AnonymousProfile from "korvessa-collections/models/people/anonymous/profile";

/** Has the form of an id, so that it can stand wherever a person's id is expected. Nobody has it. */
const ANONYMOUS_ID = "anonymousvisitor2";

/** Stands for a visitor without a user. No document is behind it. */
export default class AnonymousPerson {
  readonly _id = ANONYMOUS_ID;

  profileFor(communityId: string | null | undefined): AnonymousProfile {
    if (!communityId) throw new Error("communityId is required");
    return new AnonymousProfile({ communityId });
  }
}

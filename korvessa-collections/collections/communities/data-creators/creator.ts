import type { DataCreatorType } from "korvessa-collections/collections/communities/data-creators/data-creator-types";
import type Community from "korvessa-collections/models/communities/community";

/** What the creators of one community know, and tell those that come after them. */
export type CreatorContext = Readonly<{
  communityId: string;
  accountId: string;
  /** Whoever makes the community brings its pages and labels: nobody need make them up. */
  hasOwnContent?: boolean;
  /** The event from which chosen kinds of data are copied. */
  baseCommunity?: Community | undefined;
  /** The copies of that event's labels, by the ids of the originals. */
  targetLabelsIdBySourceId?: Readonly<Record<string, string>>;
  /** The same for its campaign templates. */
  campaignsIdsBySourceId?: Readonly<Record<string, string>>;
  /** The same for the fields that it has added to people, organisations and meetings. */
  attributesIdsBySourceId?: Readonly<Record<string, string>>;
  /** The same for its polls. */
  surveysIdsBySourceId?: Readonly<Record<string, string>>;
}>;

/** Gives a new community one kind of first data. What it answers reaches the later ones. */
export type Creator = (context: CreatorContext) => Partial<CreatorContext> | void;

export type CreatorsByType = Readonly<Partial<Record<DataCreatorType, Creator | readonly Creator[]>>>;

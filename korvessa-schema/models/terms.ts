import { type DocumentOf, type FieldContext, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";

/**
 * A wording that only a community's terms need, or only the others. An update seldom names the community: there
 * the wording may go only when it gives the other one.
 */
function wording({ isCustom, other }: Readonly<{ isCustom: boolean; other: string }>) {
  const isNeeded = ({ isModifier, field, sibling }: FieldContext): boolean => {
    const { isSet, value } = field("communityId");
    return isModifier && !isSet ? !sibling(other).value : Boolean(value) === isCustom;
  };
  return {
    type: String,
    optional: (context: FieldContext) => !isNeeded(context),
    custom: (context: FieldContext) =>
      typeof context.value === "string" && context.value.trim() === "" && isNeeded(context)
        ? "required"
        : undefined,
  } as const;
}

/** The wording of one message of the interface: the one for everybody, or a community's own in its place. */
export const termsSchema = schema(
  {
    /** The message's id. */
    key: String,
    locale: { type: String, defaultValue: "en" },
    term: wording({ isCustom: false, other: "customTerm" }),
    customTerm: wording({ isCustom: true, other: "term" }),
  },
  "everyone",
)
  .extend(communityOwned(true))
  .extend(timestamps)
  .extend(searchCache);

export type Term = DocumentOf<typeof termsSchema>;

import type { Label } from "korvessa-schema/models/labels/label";
import { expectTypeOf, test } from "vitest";

test("the type of a document comes together from its own fields, factories and mixins", () => {
  expectTypeOf<Label>().toEqualTypeOf<{
    name: string;
    collectionName: "people-profiles" | "organizations-profiles" | "meetings" | "surveys-answers";
    usedCount?: number | undefined;
    isSystem?: boolean | undefined;
    color?: string | undefined;
    maxQuantityOfPrivateMeetings?: number | undefined;
    isExclusiveOnMyAgenda?: boolean | undefined;
    addToAttributeSuggestedLabels?: boolean | undefined;
    position?: number | undefined;
    labelSetId?: string | undefined;
    labelSet?: object | undefined;
    key?: string | undefined;
    createdAt?: Date | undefined;
    updatedAt?: Date | undefined;
    isSample?: boolean | undefined;
    isRemovable?: boolean | undefined;
    removedAt?: Date | undefined;
    needsToBeCounted?: boolean | undefined;
    communityId: string;
  }>();
});

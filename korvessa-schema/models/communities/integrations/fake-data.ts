import { schema } from "korvessa-platform/schema/schema";
import { number } from "korvessa-schema/types/optional";

/** How many records are made up when there is no outside system to try with. Equal seeds, equal records. */
export const FakeDataIntegrationSchema = schema({
  seed: Number,
  peopleAmount: number,
  meetingsAmount: number,
  privateMeetingsAmount: number,
  organizationsAmount: number,
});

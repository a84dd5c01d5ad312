import * as library from "rrule";

export type { Options, RRule as RRuleType } from "rrule";

// Node gets the library's older build, whose members all stand under its default.
export const { Frequency, RRule, RRuleSet, rrulestr }: typeof library = {
  ...library,
  ...Reflect.get(library, "default"),
};

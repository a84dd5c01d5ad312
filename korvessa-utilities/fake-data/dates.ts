/*
 * Draws random dates before or after a reference instant, which is now unless given; `recentDate`
 * always counts from now.
 */
import type { TaggedValue } from "korvessa-utilities/lib/tagged-values";
import { random } from "korvessa-vendor/lodash";

const DAY = 86_400_000;

type Around = Readonly<{ years?: number; refDate?: string | number | Date }>;

/**
 * With the default of one year the distance lies between a second and 365 days, so a past date
 * drawn from the start of 2030 in UTC always falls in 2029.
 */
const distance = (years: number): number => random(1000, years * 365 * DAY);
const timeOf = (refDate: Around["refDate"]): number => new Date(refDate ?? Date.now()).getTime();

export const pastDate = ({ years = 1, refDate }: Around = {}): Date =>
  new Date(timeOf(refDate) - distance(years));
export const futureDate = ({ years = 1, refDate }: Around = {}): Date =>
  new Date(timeOf(refDate) + distance(years));
export const recentDate = ({ days = 1 }: Readonly<{ days?: number }> = {}): Date =>
  new Date(Date.now() - random(1000, days * DAY));

const dates: readonly TaggedValue<"datePast" | "dateRecent" | "dateFuture", Date>[] = [
  { tags: ["datePast"], value: pastDate },
  { tags: ["dateRecent"], value: recentDate },
  { tags: ["dateFuture"], value: futureDate },
];

export default dates;

import type * as Library from "@faker-js/faker";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Library =
  KORVESSA_SIDE === "server" ? await import("@faker-js/faker") : absentOnClient();

export type { Faker } from "@faker-js/faker";
/** `allFakers` has one generator for each language; each is seeded by itself. */
export const { allFakers, faker } = library;

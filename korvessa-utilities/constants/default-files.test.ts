/*
 * Checks that the default images and the ringtone exist on disk among the public files.
 */
import { existsSync } from "node:fs";
import { resolve } from "node:path";
import { expect, test } from "vitest";
import { DEFAULT_IMAGES } from "./images";
import { DEFAULT_ORGANIZATION_IMAGE_URL } from "./organizations";
import { DEFAULT_PROFILE_IMAGE_URL } from "./people";
import { TALK_NOW_DEFAULT_RINGTONE_URL } from "./talk-now";

/**
 * Each address is appended to this folder as it stands, so it must be a path starting with a
 * slash.
 */
const served = resolve(import.meta.dirname, "../../public");

// Two default images share the banner, so the set spares a repeated case.
test.each([
  DEFAULT_PROFILE_IMAGE_URL,
  DEFAULT_ORGANIZATION_IMAGE_URL,
  TALK_NOW_DEFAULT_RINGTONE_URL,
  ...new Set(Object.values(DEFAULT_IMAGES).map(({ url }) => url)),
])("the server has %s", (address) => expect(existsSync(served + address)).toBe(true));

/*
 * Turns each theme's row in `THEMES` into tagged values and hands them all to `createFaker`.
 * Pictures are plain addresses, while the two logos of a theme are file records with caption, type
 * and size. The theme's key is a tag on each of its values, which is how the themes are told
 * apart.
 */
import { IMAGES_S3_THEMES_HOST } from "korvessa-utilities/constants/images";
import type { ThemeKey } from "korvessa-utilities/constants/themes";
import { createFaker, type TaggedValue } from "korvessa-utilities/lib/tagged-values";

export type ThemeFile = Readonly<
  Record<"caption" | "url" | "filename" | "mimetype" | "client", string> & { size: number }
>;

type Kind = "venue" | "background" | "profile" | "male" | "female" | "gallery" | "header" | "logo" | "email";
type Tag = ThemeKey | "image" | Kind;

type Theme = Readonly<{
  key: ThemeKey;
  name: string;
  /** Which of the nine faces are women's. */
  women: readonly number[];
  logoSize: number;
  emailLogoSize: number;
}>;

/**
 * A new theme needs a row here and files of the expected names in its folder, as `assetsOf` only
 * puts addresses together and looks for nothing.
 */
const THEMES: readonly Theme[] = [
  { key: "BIG_BUSINESS", name: "BigBusiness", women: [5, 8], logoSize: 3450, emailLogoSize: 2790 },
  { key: "BLUE_ROCK", name: "BlueRock", women: [6, 7, 8], logoSize: 3180, emailLogoSize: 3173 },
  { key: "FUTURE_TECH", name: "FutureTech", women: [5, 8], logoSize: 7035, emailLogoSize: 7027 },
  { key: "GREENCON", name: "GreenCon", women: [2, 4, 8, 9], logoSize: 3535, emailLogoSize: 3527 },
];

const FACES = [1, 2, 3, 4, 5, 6, 7, 8, 9];
const PHOTOS = [1, 2, 3, 4];

/**
 * Gives eighteen values for a theme. For GREENCON the folder ends in `greencon/`, and faces 2, 4,
 * 8 and 9 are tagged female, the other five male.
 */
function assetsOf(theme: Theme): TaggedValue<Tag, string | ThemeFile>[] {
  const { key, name, women, logoSize, emailLogoSize } = theme;
  const folder = `${IMAGES_S3_THEMES_HOST}${name.toLowerCase()}/`;
  const picture = (file: string, ...kinds: readonly Kind[]): TaggedValue<Tag, string | ThemeFile> => ({
    value: folder + file,
    tags: [key, "image", ...kinds],
  });
  // Both kinds point to the same `logo.png`; only caption, file name, size and tag differ.
  const logo = (kind: Kind, caption: string, filename: string, size: number) => ({
    value: { caption, url: `${folder}logo.png`, filename, mimetype: "image/png", size, client: "server" },
    tags: [key, "image", kind] as const,
  });
  return [
    picture("arena.jpg", "venue"),
    picture("bg.jpg", "background"),
    ...FACES.map((face) => picture(`face${face}.jpg`, "profile", women.includes(face) ? "female" : "male")),
    ...PHOTOS.map((photo) => picture(`img${photo}.jpg`, "gallery")),
    picture("tagline.png", "header"),
    logo("logo", `${name} Logo`, "default-logo.png", logoSize),
    logo("email", `${name} Email Logo`, "default-email-logo.png", emailLogoSize),
  ];
}

/** The sample pictures of the themes: `faker.GREENCON.image.female.profile()`. */
const faker = createFaker(THEMES.flatMap(assetsOf));

export default faker;

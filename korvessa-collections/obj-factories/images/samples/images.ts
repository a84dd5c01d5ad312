/*
 * Builds sample pictures whose addresses come from the theme assets. `Image` sets every file field
 * to a plain default, and the other factories extend it: logos replace all of these fields from
 * one asset, photos only the filename and the address. The theme arrives through the scope, and
 * without a known one the pictures are drawn from the assets of all themes.
 */
import sampleable from "korvessa-collections/obj-factories/helpers/sampleable";
import DefaultImage from "korvessa-collections/obj-factories/images/defaults/image";
import { defineFactory } from "korvessa-utilities/common/factories";
import GENDERS from "korvessa-utilities/constants/genders";
import { isTheme } from "korvessa-utilities/constants/themes";
import themeAssets, { type ThemeFile } from "korvessa-utilities/fake-assets/faker";
import { loremSentence, loremWord } from "korvessa-utilities/fake-data/lorem";
import type { Factory } from "korvessa-vendor/factory";

/** The pictures of a theme, or of all when there is no such theme. */
const picturesOf = (theme: unknown) => (isTheme(theme) ? themeAssets[theme].image : themeAssets.image);

/** Logos are more than an address. */
function drawAddress(): string {
  // The draw may yield a logo's file object instead of a string; in that case it draws again until
  // an address comes out.
  const asset = themeAssets.image();
  return typeof asset === "string" ? asset : drawAddress();
}

/** Some picture of whatever theme. */
export const Image = defineFactory(sampleable, DefaultImage)
  .attr("caption", () => loremSentence().slice(0, 20))
  .attr("url", drawAddress)
  .attr("filename", "default.jpg")
  .attr("mimetype", "image/jpg")
  .attr("size", () => Math.round(Math.random()))
  .attr("client", loremWord);

/**
 * All of these are read from the same `file` option, so caption, address and type describe one and
 * the same logo.
 */
const FILE_FIELDS = ["caption", "url", "filename", "mimetype", "size", "client"] as const;

/** A logo is described by its file, which may be given as the option `file`. */
const logo = (kind: "logo" | "email"): Factory =>
  FILE_FIELDS.reduce(
    (factory, field) => factory.attr(field, ["file"], (file: ThemeFile) => file[field]),
    defineFactory(Image).option("file", ["theme"], (theme: unknown) => picturesOf(theme)[kind]()),
  );

export const LogoImage = logo("logo");
export const PrintLogoImage = logo("logo");
export const EmailImage = logo("email");

/**
 * `filename` stays the fixed default, whichever picture the address leads to.
 */
const photo = (filename: string, kind: "gallery" | "background" | "header" | "venue"): Factory =>
  defineFactory(Image)
    .attr("filename", filename)
    .attr("url", ["theme"], (theme: unknown) => picturesOf(theme)[kind]());

export const GalleryPhoto = photo("gallery-photo-default.jpg", "gallery");
export const BackgroundImage = photo("background-default.jpg", "background");
export const HeroImage = photo("hero-image-default.jpg", "header");
export const VenueImage = photo("venue-image-default.jpg", "venue");

/**
 * Any gender other than `GENDERS.MALE` gets a picture from the female set; without the option it
 * is a male one.
 */
export const ProfilePhoto = defineFactory(Image)
  .option("gender", GENDERS.MALE)
  .attr("filename", "profile-photo-default.jpg")
  .attr("url", ["theme", "gender"], (theme: unknown, gender: string) =>
    picturesOf(theme)[gender === GENDERS.MALE ? "male" : "female"].profile(),
  );

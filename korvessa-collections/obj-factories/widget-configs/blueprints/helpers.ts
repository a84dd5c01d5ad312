/*
 * Provides the building blocks of the blueprints: ready-made picture, heading, text and button
 * widgets, and functions that style them. A blueprint usually wraps one of these items in
 * `inStyle`, which returns a new factory and leaves the given one unchanged, so items can be
 * reused with different styles.
 */
import DefaultImage from "korvessa-collections/obj-factories/images/defaults/image";
import { styled } from "korvessa-collections/obj-factories/style-settings/defaults/style-settings";
import {
  Button,
  Image,
  Text,
  TextHeading,
} from "korvessa-collections/obj-factories/widget-configs/defaults/content";
import type { StyleAttributes } from "korvessa-schema/models/style-setting";
import { defineFactory } from "korvessa-utilities/common/factories";
import { IMAGES_S3_HOST } from "korvessa-utilities/constants/images";
import type { Factory } from "korvessa-vendor/factory";

type Styles = Readonly<Partial<StyleAttributes>>;

/**
 * Spread before the given styles in `inStyle`, so a blueprint can still set a margin of its own.
 */
const NO_MARGIN = { marginTop: "0", marginRight: "0", marginBottom: "0", marginLeft: "0" } as const;

/** Paddings in the order of CSS. */
export const padding = (top: string, right: string, bottom: string, left: string) => ({
  paddingTop: top,
  paddingRight: right,
  paddingBottom: bottom,
  paddingLeft: left,
});

/** The widget in this style, without margins. */
export const inStyle = (widget: Factory, styles: Styles): Factory =>
  defineFactory(widget).option("styleSetting", styled({ ...NO_MARGIN, ...styles }));

/** Rich text as the editor stores it. */
export const paragraph = (html: string, align = "left"): string =>
  `<p class="paragraph-node normal-paragraph-node" data-subtype="normal" style="text-align:${align}">${html}</p>`;

/**
 * Based on the plain image factory and not on the sample one, so it does not carry `isSample`.
 */
const placeholder = defineFactory(DefaultImage)
  .attr("url", `${IMAGES_S3_HOST}image-widget-default.gif`)
  .attr("filename", "image-widget-default.gif")
  .attr("mimetype", "image/gif")
  .attr("size", 2398)
  .attr("client", "computer");

const LOREM = "Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor.";

/**
 * Replacing the option `image` swaps the nested picture for the placeholder; the widget itself
 * stays an ordinary image widget.
 */
export const ImageItem = defineFactory(Image).option("image", placeholder).attr("widgetName", "Image");

export const HeadingItem = defineFactory(TextHeading)
  .attr("widgetName", "Heading")
  .attr("value", "A longer heading can be placed");

/**
 * The value is three paragraphs joined without a separator: a bold one, an empty line made by
 * `<br>`, and a longer one.
 */
export const TextItem = defineFactory(Text)
  .attr("widgetName", "Text")
  .attr(
    "value",
    [
      paragraph(`<strong>${LOREM}</strong>`),
      paragraph("<br>"),
      paragraph(`${LOREM} Ut enim ad minim veniam, quis nostrud exercitation ullamco laboris nisi.`),
    ].join(""),
  );

export const ButtonItem = defineFactory(Button)
  .attr("widgetName", "Button")
  .attr("blank", false)
  .attr("label", "Call to action");

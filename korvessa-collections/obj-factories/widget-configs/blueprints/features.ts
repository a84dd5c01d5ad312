import { styled } from "korvessa-collections/obj-factories/style-settings/defaults/style-settings";
import {
  ButtonItem,
  HeadingItem,
  ImageItem,
  inStyle,
  padding,
  TextItem,
} from "korvessa-collections/obj-factories/widget-configs/blueprints/helpers";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/** A picture whose column ends this far from what stands below and beside it. */
export const pictureColumn = (right: string, left: string, below: string): Factory =>
  inStyle(
    groupOf(
      inStyle(ImageItem, {
        ...padding("0", "0", below, "0"),
        alignment: "left",
        imageHeight: "100%",
        imageWidth: "100%",
      }),
    ),
    { ...padding("0", right, "0", left), widgetWidth: "40%", alignment: "left" },
  );

/** A heading, a text and a button below each other. */
export const textColumn = (left: string): Factory =>
  inStyle(
    groupOf(
      inStyle(HeadingItem, { ...padding("0", "0", "8px", "0"), contentMaxWidth: "1200px" }),
      inStyle(TextItem, padding("0", "0", "30px", "0")),
      inStyle(ButtonItem, {
        ...padding("0", "0", "30px", "0"),
        buttonFontSize: "14px",
        backgroundColor: "transparent",
        buttonBorderRadius: "3px",
      }),
    ),
    { ...padding("0", "0", "0", left), widgetWidth: "60%", alignment: "left" },
  );

/** The columns of a feature side by side, under this name. */
export const feature = (fromBlueprint: string, widgetName: string, columns: readonly Factory[]): Factory =>
  groupOf(...columns)
    .attr("widgetType", WIDGETS.GROUP_COLUMNS)
    .attr("widgetName", widgetName)
    .attr("fromBlueprint", fromBlueprint)
    .option(
      "styleSetting",
      styled({ ...padding("60px", "20px", "30px", "20px"), contentMaxWidth: "1000px", alignment: "left" }),
    );

import type { Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import { Page } from "korvessa-collections/obj-factories/pages/samples/pages";
import {
  type ContentByTheme,
  getContentFactoryByTheme,
} from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import { defineFactory } from "korvessa-utilities/common/factories";
import { CONFIGS as PRESET_PAGES, type PresetPageType } from "korvessa-utilities/constants/preset-pages";
import { CONFIGS as SYSTEM_PAGES, type SystemPageType } from "korvessa-utilities/constants/system-pages";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { Factory } from "korvessa-vendor/factory";

/** With one content, or one for each theme. */
function pageTemplate(name: string, content: Factory | ContentByTheme): Factory {
  const page = defineFactory(Page).attr("name", name);
  return content instanceof Factory
    ? page.option("content", content)
    : page.option("content", ["scope"], ({ theme }: Scope) => getContentFactoryByTheme(content, theme));
}

/** Its layout's foot is not shown. */
export const withoutFooter = (page: Factory): Factory =>
  defineFactory(page).attr("skipShowWidgetTypes", () => [WIDGETS.GROUP_FOOTER]);

/** Asks for the path that is laid down for its type. */
const routed = (page: Factory, route: string): Factory => defineFactory(page).attr("route", route);

/** A page that every community has. */
export const systemPage = (
  systemPageType: SystemPageType,
  name: string,
  content: Factory | ContentByTheme,
): Factory =>
  pageTemplate(name, content)
    .attr("systemPageType", systemPageType)
    .attr("_roleNames", () => [...SYSTEM_PAGES[systemPageType].roles]);

export const routedSystemPage = (
  type: SystemPageType,
  name: string,
  content: Factory | ContentByTheme,
): Factory => routed(systemPage(type, name, content), SYSTEM_PAGES[type].route);

/** A page that communities begin with, and may do without. */
export const presetPage = (presetPageType: PresetPageType, name: string, content: Factory): Factory =>
  routed(pageTemplate(name, content), PRESET_PAGES[presetPageType].route)
    .attr("presetPageType", presetPageType)
    .attr("_roleNames", () => [...PRESET_PAGES[presetPageType].roles]);

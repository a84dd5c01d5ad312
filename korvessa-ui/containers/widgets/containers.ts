import type { ComponentType } from "korvessa-vendor/react";

type WidgetContainer = ComponentType<Readonly<Record<string, unknown>>>;

/** The container of each type of widget. An entry may be lazy: its code comes with the first widget of the type. */
export const widgetContainers: Readonly<Partial<Record<string, WidgetContainer>>> = {};

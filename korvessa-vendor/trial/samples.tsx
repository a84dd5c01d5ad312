import { lazy } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Sample = () => Promise<{ default: ComponentType }>;

/** One tiny use of each library that draws something; each loads by itself, as in the program. */
const loaders: Record<string, Sample> = {
  antd: () => import("./samples/antd"),
  "react-big-calendar": () => import("./samples/calendar"),
  echarts: () => import("./samples/chart"),
  "react-color": () => import("./samples/colors"),
  "dnd-kit": () => import("./samples/drag-and-drop"),
  "react-final-form": () => import("./samples/form"),
  leaflet: () => import("./samples/map"),
  "react-player": () => import("./samples/player"),
  "react-reverse-portal": () => import("./samples/portal"),
  slate: () => import("./samples/rich-text"),
};

export const samples = Object.entries(loaders).map(([name, load]) => ({ name, Sample: lazy(load) }));

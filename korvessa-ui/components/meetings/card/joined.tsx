import { reduceElements } from "korvessa-utilities/common/react/react";
import type { ReactNode } from "korvessa-vendor/react";

/** People side by side, with the separator between them if there is one. */
export const joined = (people: readonly ReactNode[], separator: string | undefined): ReactNode =>
  separator ? people.reduce<ReactNode>(reduceElements(`${separator} `), undefined) : people;

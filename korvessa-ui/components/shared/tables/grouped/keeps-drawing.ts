import { isEqual, omit } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

const isSame = (one: object, other: object): boolean =>
  isEqual(omit(one, "paginableRef"), omit(other, "paginableRef"));

/** Lists draw their loaders with each page. One whose properties are the same stays as it is, whatever its reference. */
export const keepsDrawing = <Props extends object>(View: ComponentType<Props>) => memo(View, isSame);

import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Roles whose holders speak in the video meeting, or host it; with false those that don't. One flag is enough. */
export const findByEnabledForZEMLO = paramBuilder(
  schema({ enabledForWebinarPanelist: Flag, enabledForWebinarHost: Flag }),
  ({ enabledForWebinarPanelist, enabledForWebinarHost }) => {
    const $or = Object.entries({ enabledForWebinarPanelist, enabledForWebinarHost })
      .filter(([, isEnabled]) => typeof isEnabled === "boolean")
      .map(([flag, isEnabled]) => ({ [flag]: isEnabled || { $ne: true } }));
    return $or.length > 0 ? { $or } : {};
  },
);

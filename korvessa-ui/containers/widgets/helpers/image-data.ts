import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export type ImageRecord = Collections["images"]["record"];

type Needed = Readonly<{ widgetConfig?: Collections["widgetConfigs"]["record"] | undefined }>;

/**
 * Adds the pictures that a widget's configuration names, as far as the page has brought them. `fields` says for each
 * property of the view which field of the configuration holds the picture's id.
 */
export const withImages = <const Name extends string>(fields: Readonly<Record<Name, string>>) =>
  composeWhileDrawn(
    ({ widgetConfig }: Needed, onData: OnData<Readonly<Partial<Record<Name, ImageRecord>>>>) => {
      const found: Partial<Record<string, ImageRecord>> = {};
      for (const [name, field] of Object.entries<string>(fields)) {
        const id = textOf(widgetConfig, field);
        const image = id ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id) : undefined;
        if (image) found[name] = image;
      }
      onData(null, found as Partial<Record<Name, ImageRecord>>);
    },
    { propsToWatch: ["widgetConfig"] },
    { composerName: "imageTrackerMapper" },
  );

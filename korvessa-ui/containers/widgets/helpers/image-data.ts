import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export type ImageRecord = Collections["images"]["record"];

/**
 * Adds the pictures that a widget's configuration names, as far as the page has brought them. `findIds` says for each
 * property of the view the id of its picture.
 */
export const withImages = <Config extends object, const Name extends string>(
  findIds: (widgetConfig: Config) => Readonly<Record<Name, string | undefined>>,
) =>
  composeWhileDrawn(
    (
      { widgetConfig }: Readonly<{ widgetConfig: Config }>,
      onData: OnData<Readonly<Partial<Record<Name, ImageRecord>>>>,
    ) => {
      const found: Partial<Record<string, ImageRecord>> = {};
      for (const [name, id] of Object.entries<string | undefined>(findIds(widgetConfig))) {
        const image = id ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id) : undefined;
        if (image) found[name] = image;
      }
      onData(null, found as Partial<Record<Name, ImageRecord>>);
    },
    { propsToWatch: ["widgetConfig"] },
    { composerName: "imageTrackerMapper" },
  );

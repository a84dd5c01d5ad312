import { getCollection } from "korvessa-platform/collection/registry";
import type { Community } from "korvessa-ui/contexts/community";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Needed = Readonly<{ community?: Community | undefined }>;

/** Adds the address of the community's logo, if it has one, under the name that the view has for it. */
export function withLogo<const Prop extends "imageUrl" | "logoUrl">(propName: Prop, composerName: string) {
  return composeWhileDrawn(
    ({ community }: Needed, onData: OnData<Readonly<Partial<Record<Prop, string>>>>) => {
      const id = community?.logoImageId;
      const url = id ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id)?.url : undefined;
      const added: Partial<Record<Prop, string>> = {};
      if (url) added[propName] = url;
      onData(null, added);
    },
    { propsToWatch: ["community"] },
    { composerName },
  );
}

/*
 * Guards the saving of a file that is to be highlighted, by counting the highlighted files of the
 * same kind at its organisation. Either it throws, or it passes selector and changes on untouched.
 */
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { step } from "korvessa-api/utils/methods/step";
import { MethodError } from "korvessa-platform/errors";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import {
  FILE_HIGHLIGHT_LIMIT_BY_ORG,
  getEntityTypeFromFileType,
  getFileTypesFromEntityType,
} from "korvessa-utilities/constants/files";

/** An organisation highlights only so many files of a kind. One that is highlighted already can be saved as it is. */
export const limitHighlightedFile = step((_call, { selector, changes }, next) => {
  // Only a change that sets the flag to true costs a lookup; taking a highlight away is never
  // limited.
  if (memberOf(changes, "isHighlighted") !== true) return next?.({ selector, changes });
  const files = collectionHere(COLLECTIONS_NAMES.FILES);
  const file = files.findOne({ _id: memberOf(selector, "_id") });
  // The limit is per organisation, so a file that belongs to none is refused here as well.
  if (!file?._organizationId || !file.type) throw new MethodError(NOT_FOUND_ERROR, "File not found");
  const { communityId, _organizationId: organizationId, type } = file;
  const fileEntityType = getEntityTypeFromFileType({ type });
  const limit = FILE_HIGHLIGHT_LIMIT_BY_ORG[fileEntityType];
  // The count leaves out the file itself and removed ones, and spans all file types of its kind.
  const additionalQuery = {
    _id: { $ne: file._id },
    isHighlighted: true,
    type: { $in: getFileTypesFromEntityType({ fileEntityType }) },
    removedAt: null,
  };
  // With a limit of 3, two others leave room for this one, while three others refuse it.
  if (files.findByOrganization({ communityId, organizationId, additionalQuery }).count() >= limit)
    throw new MethodError("max-highlighted-files", `Max ${limit} ${fileEntityType} can be highlighted`);
  return next?.({ selector, changes });
});

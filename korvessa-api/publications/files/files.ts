/*
 * Offers files, an image and links by their ids; each publication passes its collection and the
 * name of a filter to find.
 */
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { FILES, IMAGES, LINKS } = COLLECTIONS_NAMES;

publication("files#byIds", ({ find }) => find(FILES, "ids"));
publication("imageById", ({ find }) => find(IMAGES, "id"));
publication("linksByIds", ({ find }) => find(LINKS, "ids"));
